#pragma once

#include "Foundation/Types.h"

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace LevelEditor {

// What lies below the content folder, with what searches ask for: so nothing needs to be loaded to be found. It is kept
// in a file, and only what has changed since is read again. Links are left out, whatever they lead to.
class ContentIndex {
public:
    struct File {
        // Of the asset that it is named for. None for other files.
        const Type *type = nullptr;
        // Nobody can load it. It stays what it was before, so that it doesn't get out of sight.
        bool isDamaged = false;
        // Its name in small letters, as searches compare it.
        std::string searchName;
        std::vector<std::string> labels;
        // When the file last changed, and when it did as the labels were made.
        int64_t changed = 0, labelled = 0;

        bool AreLabelsCurrent() const { return labelled == changed; }
    };
    // By the path below the content folder: "levels/057.json".
    using Files = std::map<std::string, File, std::less<>>;
    struct Changes {
        std::vector<std::string> changed, deleted;

        bool IsEmpty() const { return changed.empty() && deleted.empty(); }
    };

    // Without a place to keep it, everything is read anew.
    ContentIndex(std::filesystem::path root, std::filesystem::path keptIn);
    ~ContentIndex();

    // Looks at the disk, for all or for one path and what lies there.
    Changes Renew(std::string_view path = {});

    const std::filesystem::path &Root() const { return root; }
    const Files &All() const { return files; }
    const File *Find(std::string_view path) const;
    bool IsFolder(std::string_view path) const { return path.empty() || folders.contains(path); }
    const std::set<std::string, std::less<>> &Folders() const { return folders; }
    void SetLabels(std::string_view path, std::vector<std::string> labels);

    // Where an asset is kept, or an empty text: "levels/057.json" for "levels/057". Pictures and sounds are assets of
    // their own unless a file describes them.
    std::string PathOf(std::string_view identifier) const;
    // "levels/057", for any file.
    static std::string_view IdentifierOf(std::string_view path);

private:
    void Read();
    void Write() const;
    void Look(const std::string &path, Changes &changes);
    void Forget(std::string_view path, Changes &changes);

    const std::filesystem::path root, keptIn;
    Files files;
    std::set<std::string, std::less<>> folders;
    bool isWritten = true;
};

}
