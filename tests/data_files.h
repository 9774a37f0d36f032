// A headless run of the engine with data files of the test's own.
#pragma once

#include "engine/headless.h"
#include "engine/resources.h"
#include "engine/templates.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <unistd.h>

class DataFileTest : public testing::Test {
protected:
    DataFileTest() { registerEngine(); }
    ~DataFileTest() override { std::filesystem::remove_all(folder()); }
    static void file(const std::string& path, std::string_view text) { // of the resources
        const std::filesystem::path whole = folder() + "/" + path + ".json";
        std::filesystem::create_directories(whole.parent_path());
        std::ofstream(whole) << text;
    }
    HeadlessApp app;
private:
    static const std::string& folder() {
        static const std::string made = [] {
            std::string path = testing::TempDir() + "lantern-lane-" + std::to_string(getpid());
            resources::addFolder(path);
            return path;
        }();
        return made;
    }
};
