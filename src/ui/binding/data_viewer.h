#pragma once

#include "engine/object.h"

enum class DataViewerEnum { NONE, PLAYER_ID, ENV, GIT_VERSION, APP_VERSION };

class DataViewer : public Component { // writes what support asks a player for into the Text beside it
public:
    static void describe(Description<DataViewer>& d);
    DataViewerEnum type = DataViewerEnum::NONE;

protected:
    void created() override;

private:
    std::string text() const;
};
