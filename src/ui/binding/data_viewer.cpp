/*
 * Writes one line of player or build information into the Text on the same object, picked by type.
 * The line is built once, at creation, so a later change of type or player doesn't reach it.
 */
#include "ui/binding/data_viewer.h"

#include "core/application_constants.h"
#include "core/session.h"
#include "engine/drawing.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "engine/text.h"

void DataViewer::describe(Description<DataViewer>& d) { d.needs<Text>().fields<&DataViewer::type>(); }

void DataViewer::created() { get<Text>()->text = text(); }

std::string DataViewer::text() const {
    namespace Build = ApplicationConstants;
    switch (type) {
    case DataViewerEnum::PLAYER_ID: return concat("PlayerID: ", GameSession::Instance()->GetPlayerId());
    case DataViewerEnum::ENV: return concat("Env: ", nameOf(Build::ENV));
    case DataViewerEnum::GIT_VERSION:
        // A build numbered "LOCAL" leaves the label empty.
        return Build::BUILD_NUMBER == "LOCAL" ? "" : concat("git:", Build::GIT_COMMIT, " build:", Build::BUILD_NUMBER);
    case DataViewerEnum::APP_VERSION: return engine().device.appVersion;
    case DataViewerEnum::NONE: break;
    }
    return {};
}
