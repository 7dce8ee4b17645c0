#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace LevelEditor {

// Moves and rewrites files: all of them, or none. What is to be done is noted first, so that the next start finishes
// what was cut off.
class FileTransaction {
public:
    // The folder of the notes. What is moved and written must lie on one disk.
    explicit FileTransaction(std::filesystem::path notes) : notes(std::move(notes)) {}

    void Move(std::filesystem::path from, std::filesystem::path to);
    // The file is named by the place where it is after the moves. It must be there already.
    void Write(std::filesystem::path file, std::string text);
    // Throws a FileError; then everything is as it was.
    void Run();

    // For the start of the program. Gives the files that were rewritten by that.
    static std::vector<std::filesystem::path> FinishAll(const std::filesystem::path &notes);

private:
    struct Moved {
        std::filesystem::path from, to;
    };
    struct Written {
        std::filesystem::path file;
        std::string text;
    };

    std::filesystem::path BeforeMoves(const std::filesystem::path &file) const;
    std::string ToNote(bool isReady) const;

    const std::filesystem::path notes;
    std::vector<Moved> moves;
    std::vector<Written> writes;
};

}
