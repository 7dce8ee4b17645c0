#pragma once

#include <filesystem>
#include <utility>
#include <vector>

namespace Tarrowby {

// A tour's own folder on the disk: the saved files of the game, and the content as the tour has changed it.
class TourFolder {
public:
    // Makes a temporary folder. The saved files lie in it or, if otherData isn't empty, in otherData.
    explicit TourFolder(const std::filesystem::path &otherData);
    TourFolder(const TourFolder &) = delete;
    TourFolder &operator=(const TourFolder &) = delete;
    ~TourFolder();

    const std::filesystem::path &Root() const { return root; }
    // The folder of the saved files, as --data would name it.
    const std::filesystem::path &Data() const { return data; }
    // All folders that are written to: the root, and those of the saved files if they are kept elsewhere.
    std::vector<std::filesystem::path> Written() const;

    // Returns a path at which this tour can replace or remove a file of the content, while the real file stays. For a
    // folder, that doesn't include its files: ask for each by its own name.
    std::filesystem::path OwnContent(const std::filesystem::path &file);
    // Copies all content for this tour instead of linking to it: some tools change the files, or don't follow links.
    void CopyContent();
    // Undoes this tour's changes to the content.
    void ForgetOwnContent();

    // Keeps a copy of the files as they are now. Restore() brings them back, without what was written since.
    void Keep(const std::string &name = {});
    // Brings the kept files back. A copy with a name stays, so that it can be restored again.
    void Restore(const std::string &name = {});
    void Forget(const std::string &name);

    // Returns the path inside the folder, or throws a TourFailure if it leads out.
    static std::filesystem::path Below(const std::filesystem::path &folder, const std::filesystem::path &path);

private:
    const std::filesystem::path root;
    const std::filesystem::path data;
    const std::filesystem::path content = root / "content";
    const std::filesystem::path realContent;
    // Each folder that the game writes to, and the path to which Keep() copies it. A name given to Keep() is appended
    // to that path.
    std::vector<std::pair<std::filesystem::path, std::filesystem::path>> written;
};

}
