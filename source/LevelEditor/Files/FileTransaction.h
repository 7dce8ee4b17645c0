#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace LevelEditor {

// Moves and rewrites files: all of them, or none. The steps are written to a note first, so that the next start can
// finish them if the program is interrupted.
class FileTransaction {
public:
    // Run keeps its note of the steps in the folder `notes`. All files that are moved or written must lie on one disk.
    explicit FileTransaction(std::filesystem::path notes) : notes(std::move(notes)) {}

    void Move(std::filesystem::path from, std::filesystem::path to);
    // Adds a file to rewrite. The path is the one after the moves, and the file must exist already.
    void Write(std::filesystem::path file, std::string text);
    // Moves and writes the files. If it throws a FileError, everything is as it was.
    void Run();

    // Finishes transactions that were interrupted when the program last ran. Returns the files that were rewritten.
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
