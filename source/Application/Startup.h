#pragma once

#include "Foundation/Errors.h"

#include <filesystem>
#include <string>

// What the program needs before the first frame, whether a person or a tour plays.
namespace Tarrowby {

// Something that the program cannot do without is missing. The message is all that the user needs to read.
class StartError : public Error {
    using Error::Error;
};

// Finds a file or folder of the project, such as "content": beside the program or above it, else in the working
// directory. Returns an empty path if there is none.
std::filesystem::path FindInProject(const std::filesystem::path &name);
// Loads the content from this folder from now on. An empty path stands for the project's own content.
void UseContent(const std::filesystem::path &folder);

// Throws if there is no display, as nobody would see the game's window. With SDL_VIDEODRIVER set, it doesn't throw.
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

// Loads the first scene of the game, which launches everything else, or the scene of a demo in its place.
void LoadFirstScene(const std::string &demo);
// Loads the designers' workbench in place of the game. The workbench can start the game beside itself.
void LoadEditor();

// A new player who has reached the given level and begins to play it. His progress isn't kept, and no saved file is
// touched.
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
