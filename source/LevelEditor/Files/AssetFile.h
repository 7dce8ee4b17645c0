#pragma once

#include "Foundation/AssetLoader.h"
#include "LevelEditor/Files/ContentChanges.h"
#include "LevelEditor/Files/ContentReferences.h"

#include <functional>
#include <optional>

namespace LevelEditor {

// Saves edited assets so that only what was changed is changed in their file. Files leave out defaults, shorten the
// names of classes and gather lists, so a file is never written anew from the objects: only their differences are
// applied to the file's own JSON.
//
// If somebody else has changed the file since it was read, one of both versions stays as a whole.
class AssetFile {
public:
    enum class Version : uint8_t { Mine, Theirs };

    struct Outcome {
        // False if nothing had to be written, which is no error.
        bool hasWritten = false;
        // Somebody else has changed the file. Nothing is written until the caller says whose version stays.
        bool isContested = false;
        // A text for the user if the file is contested: the parts that only one version has, though other files use
        // them.
        std::string needs;
        // Why nothing was written, as a text for the user.
        std::string problem;
        // Parts were added, removed or renamed.
        bool hasOtherParts = false;
        // The file has changes of others that the copies don't have yet.
        bool hasMore = false;
        // The old and new names of parts, for other files that refer to them.
        std::vector<std::pair<std::string, std::string>> renamedParts;

        bool IsSaved() const { return problem.empty(); }
    };

    // The texts of files by their paths in the content: "levels/057.json".
    using Texts = std::map<std::string, std::string>;
    // Called before anything changes. If one of two versions gives way, lost has its texts: that of the file, and those
    // of files that its lists gather from. If the callback throws, nothing is saved.
    using Keep = std::function<void(const Texts &lost)>;
    // The other files that name a part: "levels/057#Supply".
    using UsersOf = std::function<std::vector<std::string>(const std::string &part)>;

    // Compares later changes with the present state of the loaded asset, even if the file is newer.
    AssetFile(AssetLoader &loader, std::string path);
    // Compares later changes with these parts, which have just been read from the file.
    AssetFile(AssetLoader &loader, std::string path, const std::vector<AssetLoader::Part> &parts);

    const std::string &Path() const { return path; }
    // What the file said when it was read, if that is known.
    const std::string &LastText() const { return lastText; }
    // Called when the file, a part of it, or something that it refers to was renamed.
    void Follow(std::string newPath, const ContentName &name, const std::string &newIdentifier);
    // Renames a part among the loaded assets.
    static void RenameLive(const AssetLoader &loader, const ContentName &part, const std::string &newIdentifier);

    // The next save renames the part.
    void RenamePart(const std::string &name, const std::string &newName) { renamedParts.emplace_back(name, newName); }
    // Forgets the new names of a part that is removed. Other files still know it by its old name.
    void ForgetNames(std::string name);

    // Returns the content that the file would have if these parts were saved. Some parts may be edited copies, and
    // there may be more or fewer parts than before.
    Dictionary ContentOf(const std::vector<AssetLoader::Part> &parts) const {
        return WithNewNames(loader.Write(path, parts));
    }
    bool IsChangedBy(const std::vector<AssetLoader::Part> &parts) const { return IsChange(ContentOf(parts)); }
    // Writes the content, which the live assets then take over. With Version::Theirs nothing is written, and the user's
    // own version is passed to keep. With Version::Mine, new parts of the others' version also stay if they are in use
    // already.
    Outcome Save(const Dictionary &wanted, std::optional<Version> staying = std::nullopt, const Keep &keep = {},
                 const UsersOf &usersOf = {});

    // Reads the objects from a file's text. References to assets or classes that are gone are left out, so that all
    // else can still be edited.
    static std::unique_ptr<AssetLoader::Draft> Read(AssetLoader &loader, const std::string &path,
                                                    const std::string &text);
    // Changes the identifier that the loader has given the asset, as editors have to follow when something is renamed.
    static void Identify(DataAsset &asset, std::string identifier) {
        const_cast<std::string &>(asset.Identifier()) = std::move(identifier);
    }

private:
    class ChangesInParts;

    ContentName PartOf(const std::string &name) const { return {path + "#" + name, ContentName::Kind::Part}; }
    bool IsChange(const Dictionary &wanted) const;
    // Replaces the former names of renamed assets in the content. A former name stays if another asset has it by now,
    // unless the content is older than the renaming.
    Dictionary WithNewNames(Dictionary content, bool isOlder = false) const;
    // The file as it was read.
    Dictionary LastTree() const;
    Dictionary WithPartsInUse(const Dictionary &mine, const Dictionary &theirs, const UsersOf &usersOf) const;
    std::string NeedsOfOthers(const Dictionary &before, const Dictionary &mine, const Dictionary &theirs,
                              const UsersOf &usersOf) const;
    // Writes the tree into the text. Null if the text wouldn't give the expected content.
    std::unique_ptr<AssetLoader::Draft> TryText(const Value &tree, const Dictionary &expected, std::string &text) const;
    // Changes the text to one that gives the expected content. Null if that is impossible.
    std::unique_ptr<AssetLoader::Draft> Change(std::string &text, const Dictionary &tree, const Dictionary &expected,
                                               ChangesInParts &parts) const;

    AssetLoader &loader;
    std::string path;
    // The content of the live assets, as the loader writes it.
    Dictionary written;
    std::string lastText;
    // New names of assets that the copies still refer to by their former names.
    std::vector<std::pair<ContentName, std::string>> renamedReferences;
    // The old and new names of parts in the order of renaming, as a former name may be another part's by now.
    std::vector<std::pair<std::string, std::string>> renamedParts;
};

}
