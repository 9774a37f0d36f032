/*
 * Keeps what the sign-in heard from the server, whether an update is mandatory and the release
 * notes; before that, none is needed and the text is empty.
 */
#pragma once

#include "core/server_services.h"

class ApplicationUpdateChecker : public IApplicationUpdateChecker {
public:
    void setUpdate(bool newVersionAvailable) override { mandatoryUpdate = newVersionAvailable; }
    void setText(std::string newText) override { text = std::move(newText); }
    const std::string& getText() const override { return text; }
    bool needToUpdate() const override { return mandatoryUpdate; }

private:
    bool mandatoryUpdate = false;
    std::string text; // what is new, newest version first
};
