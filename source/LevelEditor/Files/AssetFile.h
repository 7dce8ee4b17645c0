#pragma once

#include "Foundation/AssetLoader.h"
#include "LevelEditor/Files/ContentChanges.h"
#include "LevelEditor/Files/ContentReferences.h"

#include <functional>
#include <optional>

namespace LevelEditor {

// Saves edited assets so that only what was changed is changed in their file. Files leave out defaults, shorten the
// names of classes and gather lists, so a file is never written from the objects: their differences go into its own
// tree.
//
// A file is one thing: where somebody else has changed it since it was read, one of both versions stays, and nothing is
// mixed.
class AssetFile {
public:
    enum class Version : uint8_t { Mine, Theirs };

    struct Outcome {
        // Without a difference there is nothing to write, and that is no problem.
        bool hasWritten = false;
        // Somebody else has changed the file. Nothing is written until it is said whose version stays.
        bool isContested = false;
        // Then also what other files use of only one of both versions, for the user.
        std::string needs;
        // Why nothing was written, for the user.
        std::string problem;
        // Parts have come, gone, or got other names.
        bool hasOtherParts = false;
        // The file has something of others that the copies don't have yet.
        bool hasMore = false;
        // These are known to other files.
        std::vector<std::pair<std::string, std::string>> renamedParts;

        bool IsSaved() const { return problem.empty(); }
    };

    // By their paths in the content: "levels/057.json".
    using Texts = std::map<std::string, std::string>;
    // Gets all that a file, and those that its lists gather from, would say in the version that gives way, if one does,
    // before anything changes. Where that can't be kept, it throws, and nothing is saved.
    using Keep = std::function<void(const Texts &lost)>;
    // The other files that name a part: "levels/057#Supply".
    using UsersOf = std::function<std::vector<std::string>(const std::string &part)>;

    // Of an asset that is loaded. Its differences are counted from now on, though its file may be newer.
    AssetFile(AssetLoader &loader, std::string path);
    // Of what the file says now.
    AssetFile(AssetLoader &loader, std::string path, const std::vector<AssetLoader::Part> &parts);

    const std::string &Path() const { return path; }
    // What the file said when it was read, if that is known.
    const std::string &LastText() const { return lastText; }
    // Somebody has given another name to the file, to a part of it, or to what it refers to.
    void Follow(std::string newPath, const ContentName &name, const std::string &newIdentifier);
    // A live part goes on under its new name.
    static void RenameLive(const AssetLoader &loader, const ContentName &part, const std::string &newIdentifier);

    // A part gets another name with the save.
    void RenamePart(const std::string &name, const std::string &newName) { renamedParts.emplace_back(name, newName); }
    // It gets none, since it goes. Others still miss it under the name that the file knows.
    void ForgetNames(std::string name);

    // What it should say, for all parts of the file, of which some are copies that were edited. They may be more or
    // fewer than before.
    Dictionary ContentOf(const std::vector<AssetLoader::Part> &parts) const {
        return WithNewNames(loader.Write(path, parts));
    }
    bool IsChangedBy(const std::vector<AssetLoader::Part> &parts) const { return IsChange(ContentOf(parts)); }
    // The live assets take over what has been written. Where theirs stays, nothing is written, and mine is kept. Where
    // mine stays, so do new parts of theirs that are in use already.
    Outcome Save(const Dictionary &wanted, std::optional<Version> staying = std::nullopt, const Keep &keep = {},
                 const UsersOf &usersOf = {});

    // The objects of a file's text. Where it names assets or classes that are gone, these are left out, and all
    // else can still be edited.
    static std::unique_ptr<AssetLoader::Draft> Read(AssetLoader &loader, const std::string &path,
                                                    const std::string &text);
    // Only the loader gives these names, but editors follow them.
    static void Identify(DataAsset &asset, std::string identifier) {
        const_cast<std::string &>(asset.Identifier()) = std::move(identifier);
    }

private:
    class ChangesInParts;

    ContentName PartOf(const std::string &name) const { return {path + "#" + name, ContentName::Kind::Part}; }
    bool IsChange(const Dictionary &wanted) const;
    // The same with the names that others have by now. Something else may have got a former name since, and is meant
    // then, unless the content is older.
    Dictionary WithNewNames(Dictionary content, bool isOlder = false) const;
    // The file as it was read.
    Dictionary LastTree() const;
    Dictionary WithPartsInUse(const Dictionary &mine, const Dictionary &theirs, const UsersOf &usersOf) const;
    std::string NeedsOfOthers(const Dictionary &before, const Dictionary &mine, const Dictionary &theirs,
                              const UsersOf &usersOf) const;
    // The text with the changed values, if it says what is expected.
    std::unique_ptr<AssetLoader::Draft> TryText(const Value &tree, const Dictionary &expected, std::string &text) const;
    // Changes the text to one that says what is expected. None where it can't.
    std::unique_ptr<AssetLoader::Draft> Change(std::string &text, const Dictionary &tree, const Dictionary &expected,
                                               ChangesInParts &parts) const;

    AssetLoader &loader;
    std::string path;
    // As the loader writes the live ones.
    Dictionary written;
    std::string lastText;
    // What copies refer to may have another name by now, while they know it by its former one.
    std::vector<std::pair<ContentName, std::string>> renamedReferences;
    // In their order: a name may be another part's by now.
    std::vector<std::pair<std::string, std::string>> renamedParts;
};

}
