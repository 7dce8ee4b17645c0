#pragma once

#include "Foundation/AssetLoader.h"
#include "LevelEditor/Files/ContentChanges.h"
#include "LevelEditor/Files/ContentReferences.h"

#include <functional>
#include <optional>

namespace LevelEditor {

// Saves edited assets by changing only what differs in their file's JSON. Files leave out defaults, shorten the names
// of classes and gather lists. That would be lost if they were written anew from the objects.
//
// If somebody else has changed the file since it was read, the caller of Save() chooses whose version stays as a whole.
class AssetFile {
public:
    enum class Version : uint8_t { Mine, Theirs };

    struct Outcome {
        // False if nothing had to be written, which is no error.
        bool hasWritten = false;
        // Somebody else has changed the file. Nothing is written until the caller says whose version stays.
        bool isContested = false;
        // What the user should know before choosing whose version of the file stays: for example, that only one version
        // has a part which other files use.
        std::string needs;
        // Why nothing was written, as a text for the user.
        std::string problem;
        // Parts were added, removed or renamed.
        bool hasOtherParts = false;
        // The file also has changes of others, which the user's edited copies of the assets don't have yet.
        bool hasMore = false;
        // The old and new names of parts, for other files that refer to them.
        std::vector<std::pair<std::string, std::string>> renamedParts;

        bool IsSaved() const { return problem.empty(); }
    };

    // The texts of files by their paths in the content: "levels/057.json".
    using Texts = std::map<std::string, std::string>;
    // Called before a save writes the file. After a conflict with others' changes, the callback has to store `lost`,
    // the version that gives way: the texts of the file and of those that its lists gather from. Otherwise `lost` is
    // empty. If the callback throws, nothing is saved.
    using Keep = std::function<void(const Texts &lost)>;
    // Returns the other files that refer to a part. `part` is an identifier such as "levels/057#Supply".
    using UsersOf = std::function<std::vector<std::string>(const std::string &part)>;

    // Later changes are found by comparing with the loaded asset as it is now. The file isn't read, and may be newer.
    AssetFile(AssetLoader &loader, std::string path);
    // Compares later changes with these parts, which have just been read from the file.
    AssetFile(AssetLoader &loader, std::string path, const std::vector<AssetLoader::Part> &parts);

    const std::string &Path() const { return path; }
    // What the file said when it was read, if that is known.
    const std::string &LastText() const { return lastText; }
    // Adapts this to a new name of the file, of one of its parts, or of something that it refers to.
    void Follow(std::string newPath, const ContentName &name, const std::string &newIdentifier);
    // Renames a part among the loaded assets.
    static void RenameLive(const AssetLoader &loader, const ContentName &part, const std::string &newIdentifier);

    // The next save renames the part.
    void RenamePart(const std::string &name, const std::string &newName) { renamedParts.emplace_back(name, newName); }
    // Cancels the renamings of a part that is being removed, so that the next save doesn't rename it in other files.
    void ForgetNames(std::string name);

    // Returns the content that the file would have if these parts were saved. Some parts may be edited copies, and
    // there may be more or fewer parts than before.
    Dictionary ContentOf(const std::vector<AssetLoader::Part> &parts) const {
        return WithNewNames(loader.Write(path, parts));
    }
    bool IsChangedBy(const std::vector<AssetLoader::Part> &parts) const { return IsChange(ContentOf(parts)); }
    // Writes the content, which the live assets then take over. If others have changed the file, too, `staying` must
    // say whose version stays:
    // - Theirs: writes nothing, and passes the user's version to `keep`.
    // - Mine: writes the user's version, without the parts that others have added. But if `usersOf` finds one of these
    //   in use, all of them stay.
    Outcome Save(const Dictionary &wanted, std::optional<Version> staying = std::nullopt, const Keep &keep = {},
                 const UsersOf &usersOf = {});

    // Reads the objects from a file's text. References to assets or classes that are gone are left out, so that all
    // else can still be edited.
    static std::unique_ptr<AssetLoader::Draft> Read(AssetLoader &loader, const std::string &path,
                                                    const std::string &text);
    // Changes the asset's identifier, for instance when an editor renames it. Otherwise only the loader sets it.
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
    // Sets `text` to the JSON of `tree`, and reads the assets from it. Returns null if there are problems, or if the
    // assets' content isn't `expected`.
    std::unique_ptr<AssetLoader::Draft> TryText(const Value &tree, const Dictionary &expected, std::string &text) const;
    // Changes the file's text, whose JSON is `tree`, to one that gives the expected content. Returns the assets that
    // result from it, or null if that is impossible.
    std::unique_ptr<AssetLoader::Draft> Change(std::string &text, const Dictionary &tree, const Dictionary &expected,
                                               ChangesInParts &parts) const;

    AssetLoader &loader;
    std::string path;
    // The content without the unsaved edits, as returned by AssetLoader::Write.
    Dictionary written;
    std::string lastText;
    // The former and new names of renamed assets and folders, as the edited copies still use the former ones.
    std::vector<std::pair<ContentName, std::string>> renamedReferences;
    // The old and new names of parts in the order of renaming, as a former name may be another part's by now.
    std::vector<std::pair<std::string, std::string>> renamedParts;
};

}
