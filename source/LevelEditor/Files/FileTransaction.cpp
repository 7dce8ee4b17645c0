/*
 * Replaces the texts of files and moves files as one step. Move and Write only queue the steps;
 * Run puts each new text beside the old file, marks a note on disk as ready, then does the moves
 * and renames the new texts into place. An error on the way undoes the finished steps. If the
 * program stops midway, FinishAll reads the note at the next start: a ready one is completed, and
 * for one that isn't, the prepared texts are deleted.
 */
#include "LevelEditor/Files/FileTransaction.h"

#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"
#include "Foundation/Types.h"
#include "Hostside/Frames/Console.h"

#include <ranges>

namespace LevelEditor {

namespace fs = std::filesystem;

// Where the new text lies until it replaces the file.
static fs::path Prepared(const fs::path &file) {
    // For "a/b.json" this is "a/.b.json.new": the same folder, so a move of that folder takes the
    // text along.
    return file.parent_path() / ("." + file.filename().string() + ".new");
}

static void Rename(const fs::path &from, const fs::path &to) {
    std::error_code error;
    // An error here is overwritten by the rename, which fails in turn if the folder is missing.
    fs::create_directories(to.parent_path(), error);
    fs::rename(from, to, error);
    if (error)
        throw FileError("Cannot move " + from.string() + " to " + to.string() + ": " + error.message());
}

void FileTransaction::Move(fs::path from, fs::path to) { moves.push_back({std::move(from), std::move(to)}); }

void FileTransaction::Write(fs::path file, std::string text) { writes.push_back({std::move(file), std::move(text)}); }

// With a move from "a" to "b", "b/x.json" gives "a/x.json". The first move that fits decides;
// without one, the path stays as it is.
fs::path FileTransaction::BeforeMoves(const fs::path &file) const {
    for (const auto &[from, to] : moves) {
        if (file == to)
            return from;
        const fs::path below = file.lexically_relative(to);
        if (!below.empty() && *below.begin() != "..")
            return from / below;
    }
    return file;
}

std::string FileTransaction::ToNote(bool isReady) const {
    List moved, written;
    for (const auto &[from, to] : moves)
        moved.Add(Dictionary{{"from", from.native()}, {"to", to.native()}});
    // Until the moves are done, the new text of a file is stored beside its old path.
    for (const Written &each : writes)
        written.Add(Dictionary{{"file", each.file.native()}, {"before", BeforeMoves(each.file).native()}});
    return Json::Stringify(Dictionary{{"isReady", isReady}, {"moves", moved}, {"writes", written}}, true);
}

void FileTransaction::Run() {
    const fs::path note = notes / (ToText(Uuid::Random()) + ".json");
    std::vector<std::string> before;
    size_t moved = 0, written = 0;
    try {
        // Must precede the first prepared text, so that a start after an interruption knows which
        // ones to delete.
        WriteFile(note, ToNote(false));
        for (const Written &each : writes) {
            const fs::path file = BeforeMoves(each.file);
            before.push_back(ReadFile(file));
            // Renaming may replace a file without regard to its own write permission, so a
            // read-only file is refused here, before anything moves.
            if ((fs::status(file).permissions() & fs::perms::owner_write) == fs::perms::none)
                throw FileError(file.string() + " is read-only");
            WriteFile(Prepared(file), each.text);
        }
        // The turning point: an interruption before this drops the transaction, one after it lets
        // FinishAll complete it.
        WriteFile(note, ToNote(true));
        for (; moved < moves.size(); ++moved)
            Rename(moves[moved].from, moves[moved].to);
        for (; written < writes.size(); ++written) {
            const fs::path &file = writes[written].file, beside = BeforeMoves(file);
            // If the file's folder was moved, the new text has moved with it. If only the file itself was moved, the
            // text still lies beside the old path.
            const fs::path prepared = exists(Prepared(file)) ? Prepared(file) : Prepared(beside);
            Rename(prepared, file);
        }
    } catch (const Error &) {
        std::error_code ignored;
        // Marks the transaction as not ready, so that the next start doesn't finish it, but only tidies up.
        try {
            WriteFile(note, ToNote(false));
        } catch (const FileError &) {
            fs::remove(note, ignored);
        }
        // Texts go back before the moves do, as their paths are the ones after the moves.
        while (written > 0) {
            --written;
            try {
                WriteFile(writes[written].file, before[written]);
            } catch (const FileError &) {
            }
        }
        // Backwards, as a later move may start where an earlier one ended.
        while (moved > 0) {
            --moved;
            fs::rename(moves[moved].to, moves[moved].from, ignored);
        }
        for (const Written &each : writes) {
            fs::remove(Prepared(each.file), ignored);
            fs::remove(Prepared(BeforeMoves(each.file)), ignored);
        }
        fs::remove(note, ignored);
        throw;
    }
    std::error_code ignored;
    fs::remove(note, ignored);
}

static void Finish(const Dictionary &note, std::vector<fs::path> &written) {
    const bool isReady = note["isReady"].Get<bool>();
    std::error_code error;
    if (isReady) {
        for (const Value &each : note["moves"].AsList()) {
            const Dictionary move = each.AsDictionary();
            const fs::path from = move["from"].AsText(), to = move["to"].AsText();
            // A move that was done before the interruption has no source any more and is skipped.
            if (exists(from) && !exists(to))
                Rename(from, to);
        }
    }
    for (const Value &each : note["writes"].AsList()) {
        const Dictionary write = each.AsDictionary();
        const fs::path file = write["file"].AsText();
        // If both paths are equal, the second round finds nothing, as the first has taken the text
        // away.
        for (const fs::path &prepared : {Prepared(file), Prepared(fs::path(write["before"].AsText()))}) {
            if (!exists(prepared))
                continue;
            if (isReady) {
                Rename(prepared, file);
                written.push_back(file);
            } else {
                fs::remove(prepared, error);
            }
        }
    }
}

std::vector<fs::path> FileTransaction::FinishAll(const fs::path &notes) {
    std::vector<fs::path> written;
    std::error_code error;
    for (const fs::directory_entry &entry : fs::directory_iterator(notes, error)) {
        if (entry.path().extension() != ".json")
            continue;
        // A note that fails stays on disk for the next start, and the other notes still get their
        // turn.
        try {
            Finish(Json::Parse(ReadFile(entry)).AsDictionary(), written);
            fs::remove(entry, error);
        } catch (const Error &failure) {
            Console::Warning("A move of files that was cut off can't be finished, see " + entry.path().string() + ": " +
                             failure.Message());
        }
    }
    return written;
}

}
