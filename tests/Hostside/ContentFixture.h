/*
 * Gives each test a temporary folder named after it, points the loader there, and deletes it at
 * the end.
 */
#pragma once

#include "Hostside/Device/Folders.h"
#include "Hostside/Scene/ContentLoader.h"
#include "StageFixture.h"

#include <filesystem>
#include <fstream>

// For tests that load assets: a stage with content and data folders of its own.
class ContentTest : public StageTest {
protected:
    ContentTest() {
        std::filesystem::create_directories(folder);
        ContentLoader::SetFolder(folder);
        Folders::SetRoot(folder.string() + "-data");
    }
    ~ContentTest() override { std::filesystem::remove_all(folder); }

    void Write(std::string_view name, std::string_view text) {
        std::ofstream(folder / (std::string(name) + ".json")) << text;
    }
    template <typename T>
    T *Load(std::string_view name, std::string_view text) {
        // The loader looks the asset up by name, so the file must be there first.
        Write(name, text);
        return ContentLoader::Current().Load<T>(name).Get();
    }

private:
    // Declared last, but set before the constructor's body runs, which already uses it.
    const std::filesystem::path folder =
        std::filesystem::path(testing::TempDir()) / testing::UnitTest::GetInstance()->current_test_info()->name();
};
