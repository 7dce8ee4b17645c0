#pragma once

#include <filesystem>
#include <utility>
#include <vector>

namespace Tarrowby {

// What a tour has on the disk for itself: the game's saved files, and the content as the tour has changed it.
class TourFolder {
public:
    // A new one among the temporary files. The saved files may be kept elsewhere.
    explicit TourFolder(const std::filesystem::path &otherData);
    TourFolder(const TourFolder &) = delete;
    TourFolder &operator=(const TourFolder &) = delete;
    ~TourFolder();

    const std::filesystem::path &Root() const { return root; }
    // What --data would name.
    const std::filesystem::path &Data() const { return data; }
    // All that is written to: the root, and then the saved files where they are kept elsewhere.
    std::vector<std::filesystem::path> Written() const;

    // Where a file of the content may be replaced or removed, for this tour alone. Of a folder, that holds for itself
    // only: each file in it is asked for by its own name.
    std::filesystem::path OwnContent(const std::filesystem::path &file);
    // All of it becomes the tour's own, for tools that write there and follow no links.
    void CopyContent();
    // The tour has changed nothing.
    void ForgetOwnContent();

    // What is written after the one is gone after the other.
    void Keep(const std::string &name = {});
    // A copy with a name stays, for another time.
    void Restore(const std::string &name = {});
    void Forget(const std::string &name);

    // A TourFailure for a path that leads out of the folder.
    static std::filesystem::path Below(const std::filesystem::path &folder, const std::filesystem::path &path);

private:
    const std::filesystem::path root;
    const std::filesystem::path data;
    const std::filesystem::path content = root / "content";
    const std::filesystem::path realContent;
    // The folders that the game writes to, and what their copies are called, before their own names.
    std::vector<std::pair<std::filesystem::path, std::filesystem::path>> written;
};

}
