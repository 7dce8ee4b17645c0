#pragma once

#include "Foundation/Types.h"

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace LevelEditor {

// An index of the content folder, with which searches find assets without loading them. It is kept in a file, and only
// what has changed since is read again. Symbolic links are left out.
class ContentIndex {
public:
    struct File {
        // The type of the file's asset; null for other files.
        const Type *type = nullptr;
        // The file can't be loaded. It keeps its former type, so that it can still be found.
        bool isDamaged = false;
        // The file's name in lower case, as searches compare it.
        std::string searchName;
        std::vector<std::string> labels;
        // When the file last changed, and the value of `changed` for which the labels were made.
        int64_t changed = 0, labelled = 0;

        bool AreLabelsCurrent() const { return labelled == changed; }
    };
    // By the path below the content folder: "levels/057.json".
    using Files = std::map<std::string, File, std::less<>>;
    struct Changes {
        std::vector<std::string> changed, deleted;

        bool IsEmpty() const { return changed.empty() && deleted.empty(); }
    };

    // keptIn is the file that keeps the index. If it is empty, every start reads everything.
    ContentIndex(std::filesystem::path root, std::filesystem::path keptIn);
    ~ContentIndex();

    // Reads the disk again: everything, or one path with all below it.
    Changes Renew(std::string_view path = {});

    const std::filesystem::path &Root() const { return root; }
    const Files &All() const { return files; }
    const File *Find(std::string_view path) const;
    bool IsFolder(std::string_view path) const { return path.empty() || folders.contains(path); }
    const std::set<std::string, std::less<>> &Folders() const { return folders; }
    void SetLabels(std::string_view path, std::vector<std::string> labels);

    // The path of an asset's file, or an empty text if there is none: "levels/057.json" for "levels/057". A JSON file
    // wins over a picture or sound of the same name.
    std::string PathOf(std::string_view identifier) const;
    // The path without its ending: "levels/057".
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
