// Every template can be looked at alone, whatever it belongs to.
#include "app/registration.h"
#include "app/show.h"
#include "core/session.h"
#include "engine/headless.h"
#include "engine/resources.h"

#include <gtest/gtest.h>

#include <filesystem>

TEST(Show, ShowsEveryTemplate) {
    const std::filesystem::path folder = resources::folder();
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder / "Prefabs")) {
        if (file.path().extension() != ".json") continue;
        const std::string path = std::filesystem::relative(file.path(), folder).replace_extension().string();
        SCOPED_TRACE(path);
        HeadlessApp app;
        registerGame();
        GameSession::createInstance();
        EXPECT_TRUE(showAlone(path));
        app.run(3);
        GameSession::destroyInstance();
    }
}
