#pragma once

#include "Foundation/Asset.h"

#include <filesystem>
#include <map>
#include <set>
#include <vector>

namespace Foundation {

// Lets files of another kind, such as pictures, be assets: if there is no "ui/coin.json", the file "ui/coin.png" is an
// asset of the given class, with default fields.
//
//     static const PlainAssets pictures(".png", "Hostside.Sprite");
class PlainAssets {
public:
    PlainAssets(std::string_view extension, std::string_view className)
        : extension(extension), className(className), next(std::exchange(newest, this)) {}

private:
    friend class AssetLoader;

    static inline constinit const PlainAssets *newest = nullptr;

    const std::string_view extension;
    const std::string_view className;
    const PlainAssets *const next;
};

// Loads the assets below one content folder and keeps them. An asset's identifier is its path there without ".json",
// and a directory is a bundle. A file holds the asset's "type", its "name" (by default that of the file) and its
// fields:
//
//     {"type": "Character", "name": "Robin", "speed": 2.5, "home": "places/mill", "portrait": "#face",
//      "#face": {"type": "Portrait", "glasses": true}}
//
// If a class has a field "type" of its own, the file names the class under "class". An entry "#face" is a further asset
// in the same file; other files refer to it as "characters/robin#face".
//
// A list can be gathered from all folders: see GatheredLists.h.
//
// Assets may refer to each other in circles. Whatever is wrong with a file is reported with its line and field, and
// reading goes on. All of this belongs to the main thread.
class AssetLoader {
    struct File;

public:
    explicit AssetLoader(std::filesystem::path root);
    AssetLoader(const AssetLoader &) = delete;
    AssetLoader &operator=(const AssetLoader &) = delete;
    virtual ~AssetLoader();

    const std::filesystem::path &Root() const { return root; }
    // Whether the path can name something below the content folder: it is relative, without ".." and control
    // characters.
    static bool IsIdentifier(std::string_view path);

    // Returns the asset, which is loaded at the first call; all callers share it. Null if the asset is missing, broken
    // or of another class; the first call reports why.
    template <typename T = DataAsset>
    Ref<T> Load(std::string_view identifier) {
        return dynamic_cast<T *>(LoadAs(identifier, Type::Of<T>()));
    }
    template <typename T = DataAsset>
    Ref<T> Load(const WeakReference &reference) {
        return reference.IsEmpty() ? Ref<T>() : Load<T>(reference.Identifier());
    }

    // Like Load, for a class that is known only at run time.
    Object *LoadAs(std::string_view identifier, const Type &wanted);

    // Every asset of the class in a bundle and in the bundles inside it, in the order of their paths.
    template <typename T = DataAsset>
    std::vector<Ref<T>> LoadAll(std::string_view bundle) {
        std::vector<Ref<T>> assets;
        for (const std::string &identifier : FindAll(bundle, Type::Of<T>()))
            assets.push_back(Load<T>(identifier));
        return assets;
    }
    // Like LoadAll, but returns only the identifiers.
    std::vector<std::string> FindAll(std::string_view bundle, const Type &wanted);
    // The identifiers of all assets in the bundle, whatever their class; without a bundle, of all assets.
    std::vector<std::string> Identifiers(std::string_view bundle = {}) const;
    bool HasBundle(std::string_view bundle) const;
    // All folders below the root as they were at the first call, in the order of their paths.
    const std::vector<std::string> &Folders() const { return Listed().folders; }
    // The folders below which this relative path leads to a file: FoldersWith("lists/shops.json") returns "fair" if
    // there is fair/lists/shops.json.
    std::vector<std::string> FoldersWith(std::string_view file) const;
    // Whether there is a file for the asset; it may be broken.
    bool HasAsset(std::string_view identifier) const;
    // Whether anything was found wrong with the asset's file since it was read.
    bool HasProblems(const DataAsset &asset) const;
    // Reports a fault that shows only once the asset and all it refers to are loaded. The path's keys and indices lead
    // to the field.
    void ReportProblem(const DataAsset &asset, const std::vector<Value> &path, const std::string &problem);
    // The content of any file below the content folder, named with its extension; nullopt if there is no such file.
    std::optional<std::string> LoadText(std::string_view path) const;

    // Ends an asset, or all that were loaded from a bundle; references to them become null. Their memory stays until
    // FreeUnloaded, which the frame loop calls when no asset's code is running.
    void Unload(std::string_view identifierOrBundle);
    void FreeUnloaded() { unloaded.clear(); }

    // The contents of files by their paths within a bundle.
    using Archive = std::map<std::string, std::string, std::less<>>;
    // Until Unmount, the archive takes the place of the bundle's directory, which need not exist. Both calls leave
    // loaded assets alive, but Load then returns new ones.
    void Mount(const std::string &bundle, Archive archive);
    void Unmount(const std::string &bundle);

    // Returns content for a file from which the asset can be loaded again. For a file's main asset it includes the
    // file's other assets.
    Dictionary Write(DataAsset &asset);

    // One asset of a file, for editors. The key is "#name", or empty for the file's main asset.
    struct Part {
        std::string key;
        Ref<DataAsset> asset;
    };
    // The parts of a file that has been loaded; empty for any other file.
    std::vector<Part> PartsOf(std::string_view path) const;
    enum class Extent : uint8_t { Full, WithoutDefaults };
    // The content of a file with these parts. They refer to each other by their keys.
    Dictionary Write(std::string_view path, const std::vector<Part> &parts, Extent extent = Extent::Full);

    // The assets that result from a new text for a file. The loaded assets don't change until Adopt.
    class Draft {
    public:
        Draft(AssetLoader &loader, std::string_view path, std::string text);
        ~Draft();

        // What is wrong with the text. A draft with problems can't be adopted.
        const std::vector<std::string> &Problems() const;
        std::vector<Part> Parts() const;
        // Copies the draft's fields into the loaded assets. New parts are added, and parts that the draft lacks are
        // removed.
        void Adopt();

    private:
        AssetLoader &loader;
        const std::shared_ptr<File> file;
    };

    // Loads an asset and all that it refers to, one file at each step, so that the work can be spread over frames.
    class Loading {
    public:
        Loading(AssetLoader &loader, std::string_view identifier, const Type &wanted);
        Loading(AssetLoader &loader, const std::shared_ptr<File> &file) : loader(loader), visits{{file}} {}
        ~Loading();

        // Does the next step of the work. Returns false once there is nothing left to do.
        bool Step();
        // Null if loading failed. The object isn't ready until Step has returned false.
        Object *Result() const { return result.Get(); }

    private:
        struct Visit {
            std::shared_ptr<File> file;
            size_t nextReference = 0;
        };

        AssetLoader &loader;
        Ref<Object> result;
        std::vector<Visit> visits;
        std::set<std::shared_ptr<File>> seen;
        // Whether a reference leads to a file that is only half read, because this loading began while it was being
        // read.
        bool leadsToHalfRead = false;
    };

protected:
    // Returns the object that the identifier names, for a field of the wanted class. It need not be ready yet.
    // Subclasses also find pictures, sounds and the components of templates.
    virtual Object *FindReference(const std::string &identifier, const Type &wanted);
    // Returns the identifier by which files refer to the object; empty if no file can name it.
    virtual std::string IdentifierOf(const Object &object) const;
    // Receives one line about each fault in a file.
    virtual void Report(const std::string &problem);

private:
    class Reader;
    class Writer;

    // Returns the asset's JSON. For PlainAssets, such as pictures, it holds only the "type".
    std::optional<std::string> ReadSource(std::string_view path) const;
    bool HasFile(std::string_view path) const;
    // The innermost archive that is mounted over the path, and the path within it. Null if there is none.
    std::pair<const Archive *, std::string_view> ArchiveOf(std::string_view path) const;
    void SetAside(std::string_view bundle);
    // Null if there is no such file. A broken file has no parts.
    std::shared_ptr<File> Open(std::string_view path);
    bool IsBroken(std::string_view identifier) const;
    void Tell(File &file, const std::string &problem);
    // Forgets a broken file if it has been written since it was read, so that it is read again.
    void ForgetMended(std::string_view identifier);
    void CreateParts(File &file);
    bool CreatePart(File &file, std::string_view key, const Dictionary &fields, class ReadContext &context);
    void ReadParts(File &file);
    void EnableParts(File &file);

    // The sorted folders below the root, and the paths of all files by file name.
    struct Listing {
        std::vector<std::string> folders;
        std::multimap<std::string, std::string, std::less<>> files;
    };
    const Listing &Listed() const;

    const std::filesystem::path root;
    mutable std::optional<Listing> listing;
    std::map<std::string, std::shared_ptr<File>, std::less<>> files;
    size_t setAsideCount = 0;
    std::map<std::string, Archive, std::less<>> archives;
    // The missing assets that callers have requested: each is reported only once.
    std::set<std::string, std::less<>> missing;
    // The file whose fields are being read: FindReference adds to its references.
    File *reading = nullptr;
    std::shared_ptr<File> draft;
    std::vector<Owned<DataAsset>> unloaded;
};

}

using namespace Foundation;
