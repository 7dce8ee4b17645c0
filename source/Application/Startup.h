#pragma once

#include "Foundation/Errors.h"

#include <filesystem>
#include <string>

// What the program needs before the first frame, whoever plays.
namespace Tarrowby {

// Something that the program cannot do without is missing. The message is all that the user needs to read.
class StartError : public Error {
    using Error::Error;
};

// A file or folder of the project, such as "content": beside the program or above it, else in the working directory.
// Empty where there is none.
std::filesystem::path FindInProject(const std::filesystem::path &name);
// The content is in this folder from now on; without one, in that of the project.
void UseContent(const std::filesystem::path &folder);

// Without one a window would open all the same, and nobody would see it. SDL_VIDEODRIVER can ask for that.
void RequireDisplay();

// Keeps other copies of the game away from the saved files, as long as it exists and the process lives.
class DataFolderLock {
public:
    explicit DataFolderLock(const std::filesystem::path &lockedFolder);
    ~DataFolderLock();
    DataFolderLock(const DataFolderLock &) = delete;
    DataFolderLock &operator=(const DataFolderLock &) = delete;

private:
    int folder;
};

// Creates an empty folder for temporary files, whose name begins with this one. The caller deletes it.
std::filesystem::path NewTemporaryFolder(const std::string &name);

// The first scene launches everything else. A demo is a scene of its own, in place of the game.
void LoadFirstScene(const std::string &demo);
// The designers' workbench in place of both. It starts the game beside itself where its user wants that.
void LoadEditor();

// A new player who has come to this level and is about to play it. Nothing of that is kept, and no saved file touched.
class ThrowawayPlayer {
public:
    explicit ThrowawayPlayer(int32_t level);
    ~ThrowawayPlayer();
    ThrowawayPlayer(const ThrowawayPlayer &) = delete;
    ThrowawayPlayer &operator=(const ThrowawayPlayer &) = delete;

private:
    const std::filesystem::path folder;
};

}
