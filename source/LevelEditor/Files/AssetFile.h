#pragma once

#include "Foundation/AssetLoader.h"
#include "LevelEditor/Files/ContentChanges.h"
#include "LevelEditor/Files/ContentReferences.h"

#include <functional>
#include <optional>

namespace LevelEditor {

// Saves edited assets so that only what was changed is changed in their file. Files leave out defaults, shorten the
// names of classes and gather lists, so a file is never written from the objects: their differences go into its own
// tree, as it is by then. What others have written meanwhile stays.
class AssetFile {
public:
    struct Outcome {
        // Without a difference there is nothing to write, and that is no problem.
        bool hasWritten = false;
        // Somebody else had changed other places of the file. The copies don't have that yet.
        bool hasMerged = false;
        // Why nothing was written, for the user.
        std::string problem;
        // What he can be asked then: whose values count.
        std::vector<ContentConflict> conflicts;

        bool IsSaved() const { return problem.empty(); }
    };

    // By their paths in the content: "levels/057.json".
    using Texts = std::map<std::string, std::string>;
    // Gets all that a file, and those that its lists gather from, would say if the side that has lost had won. Where
    // that can't be kept, it throws, and nothing is saved.
    using Keep = std::function<void(const Texts &lost)>;

    // Of an asset that is loaded. Its differences are counted from now on.
    AssetFile(AssetLoader &loader, std::string path);
    // The same for copies of its parts.
    AssetFile(AssetLoader &loader, std::string path, const std::vector<AssetLoader::Part> &parts);

    const std::string &Path() const { return path; }
    // The file has been moved.
    void Follow(std::string newPath);
    // Somebody has written it.
    void Remember();

    // A part has another name there.
    void RenamePart(const std::string &name, const std::string &newName);
    // What copies refer to may have another name by now, while they know it by its former one.
    void RenameReferences(const ContentName &name, const std::string &newIdentifier) {
        renamedReferences.emplace_back(name, newIdentifier);
    }

    // What it should say, for all parts of the file, of which some are copies that were edited. They may be more or
    // fewer than before.
    Dictionary ContentOf(const std::vector<AssetLoader::Part> &parts) const { return loader.Write(path, parts); }
    // The same where only this part counts, by its key.
    Dictionary ContentWith(const std::vector<AssetLoader::Part> &parts, const std::string &key) const;
    // The same where only this counts: which parts there are, and the field of one part that lists them.
    Dictionary ContentWithList(const std::vector<AssetLoader::Part> &parts, const std::string &key,
                               const std::string &field) const;
    // What it said, without these parts. Nothing refers to them any more.
    Dictionary ContentWithout(const std::vector<std::string> &keys) const;

    bool IsChangedBy(const std::vector<AssetLoader::Part> &parts) const;
    // The live assets take over what has been written.
    Outcome Save(const Dictionary &wanted, std::optional<ConflictWinner> winner = std::nullopt, const Keep &keep = {});
    Outcome Save(const std::vector<AssetLoader::Part> &parts, std::optional<ConflictWinner> winner = std::nullopt) {
        return Save(ContentOf(parts), winner);
    }

    // The objects of a file's text. Where it names assets that are gone, these are left out, and all else can still be
    // edited.
    static std::unique_ptr<AssetLoader::Draft> Read(AssetLoader &loader, const std::string &path,
                                                    const std::string &text);

private:
    class ChangesInParts;

    // The same with the names that others have by now.
    Dictionary WithNewNames(Dictionary content) const;
    // The same with what the game computes from its board.
    Dictionary WithComputed(const Dictionary &content) const;
    // What the file is to say after the changes of both. Beside a board all parts are one value, with what names them:
    // its blocks know the entries of lists by their places there, and goals count what lies on it.
    Dictionary Merge(const Dictionary &wanted, const Dictionary &found, std::vector<ContentConflict> &conflicts,
                     std::optional<ConflictWinner> winner) const;
    // The text with the changed values, if it says what is expected.
    std::unique_ptr<AssetLoader::Draft> TryText(const Value &tree, const Dictionary &expected, std::string &text) const;
    // Changes the text to one that says what is expected. None where it can't.
    std::unique_ptr<AssetLoader::Draft> Change(std::string &text, const Dictionary &tree, const Dictionary &expected,
                                               ChangesInParts &parts) const;
    // What would be saved if the editor had won.
    Texts OwnVersion(std::string text, const Dictionary &tree, const Dictionary &wanted, const Dictionary &found) const;

    AssetLoader &loader;
    std::string path;
    // As the loader writes the live ones.
    Dictionary written;
    // What the file said when it was last seen.
    std::string lastText;
    std::vector<std::pair<ContentName, std::string>> renamedReferences;
};

}
