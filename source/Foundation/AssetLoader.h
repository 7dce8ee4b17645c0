#pragma once

#include "Foundation/Asset.h"

#include <filesystem>
#include <map>
#include <set>
#include <vector>

namespace Foundation {

// Lets files of another kind stand for assets, such as pictures: where "ui/coin.json" is missing, the file
// "ui/coin.png" is an asset of the class without any fields.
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
// and a directory is a bundle. A file holds the asset's "type", its "name" (else that of the file) and its fields:
//
//     {"type": "Character", "name": "Robin", "speed": 2.5, "home": "places/mill", "portrait": "#face",
//      "#face": {"type": "Portrait", "glasses": true}}
//
// A class with a field "type" of its own is named under "class". An entry "#face" is a further asset in the same file;
// other files refer to it as "characters/robin#face".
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
    // Only names below the content folder: nothing absolute, no way up, nothing invisible.
    static bool IsIdentifier(std::string_view path);

    // The one live instance, loaded at the first call. None where it is missing, broken or of another class; the first
    // call tells why.
    template <typename T = DataAsset>
    Ref<T> Load(std::string_view identifier) {
        return dynamic_cast<T *>(LoadAs(identifier, Type::Of<T>()));
    }
    template <typename T = DataAsset>
    Ref<T> Load(const WeakReference &reference) {
        return reference.IsEmpty() ? Ref<T>() : Load<T>(reference.Identifier());
    }

    // For a class that is known only at run time.
    Object *LoadAs(std::string_view identifier, const Type &wanted);

    // Every asset of the class in a bundle and in the bundles inside it, in the order of their paths.
    template <typename T = DataAsset>
    std::vector<Ref<T>> LoadAll(std::string_view bundle) {
        std::vector<Ref<T>> assets;
        for (const std::string &identifier : FindAll(bundle, Type::Of<T>()))
            assets.push_back(Load<T>(identifier));
        return assets;
    }
    // Their identifiers.
    std::vector<std::string> FindAll(std::string_view bundle, const Type &wanted);
    // Those of every class. Without a bundle: all there are.
    std::vector<std::string> Identifiers(std::string_view bundle = {}) const;
    bool HasBundle(std::string_view bundle) const;
    // All folders below the root as they were at the first call, in the order of their paths.
    const std::vector<std::string> &Folders() const { return Listed().folders; }
    // Those that have such a file somewhere below them: "fair" for "lists/shops.json" and fair/lists/shops.json.
    std::vector<std::string> FoldersWith(std::string_view file) const;
    // Whether there is a file for the asset; it may be broken.
    bool HasAsset(std::string_view identifier) const;
    // Whether anything was found wrong with the asset's file since it was read.
    bool HasProblems(const DataAsset &asset) const;
    // For faults that show only once the asset and all it refers to are there. The keys and indices lead to the field.
    void ReportProblem(const DataAsset &asset, const std::vector<Value> &path, const std::string &problem);
    // The content of any other file in the folder, named with its extension. None where there is no such file.
    std::optional<std::string> LoadText(std::string_view path) const;

    // Ends an asset, or all that were loaded from a bundle; references to them then read as none. Their memory stays
    // until FreeUnloaded, which the frame loop calls when no asset's code is running.
    void Unload(std::string_view identifierOrBundle);
    void FreeUnloaded() { unloaded.clear(); }

    // The contents of files by their paths within a bundle.
    using Archive = std::map<std::string, std::string, std::less<>>;
    // Reads these files in place of the bundle's directory, which need not exist, or the directory again. Assets that
    // were loaded before live on for those who hold them; who asks now gets new ones.
    void Mount(const std::string &bundle, Archive archive);
    void Unmount(const std::string &bundle);

    // The content of a file from which the asset can be loaded again, with everything that stood in its file.
    Dictionary Write(DataAsset &asset);

    // For editors, who work on copies. A part stands under "#name" in its file, and the asset of the file itself under
    // an empty key.
    struct Part {
        std::string key;
        Ref<DataAsset> asset;
    };
    // Those of a file that has been loaded.
    std::vector<Part> PartsOf(std::string_view path) const;
    enum class Extent : uint8_t { Full, WithoutDefaults };
    // The content of a file with these parts. References to them name them by their places there.
    Dictionary Write(std::string_view path, const std::vector<Part> &parts, Extent extent = Extent::Full);

    // Objects of what a file might hold, beside the live ones.
    class Draft {
    public:
        Draft(AssetLoader &loader, std::string_view path, std::string text);
        ~Draft();

        // What is wrong with the text. One with problems must not be adopted.
        const std::vector<std::string> &Problems() const;
        std::vector<Part> Parts() const;
        // The live assets take over its fields. New parts come to life, and those that are gone end.
        void Adopt();

    private:
        AssetLoader &loader;
        const std::shared_ptr<File> file;
    };

    // Loads an asset with all it refers to in steps of one file each, for whoever spreads the work over frames.
    class Loading {
    public:
        Loading(AssetLoader &loader, std::string_view identifier, const Type &wanted);
        Loading(AssetLoader &loader, const std::shared_ptr<File> &file) : loader(loader), visits{{file}} {}
        ~Loading();

        // False once there is nothing left to do.
        bool Step();
        // None where loading failed. Before the last step the asset is not ready.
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
        // Somebody who has begun to read a file needs this asset for it.
        bool leadsToHalfRead = false;
    };

protected:
    // What the identifier names, as something that a field of the wanted class can refer to. Layers above add further
    // kinds of objects: pictures, sounds, the components of templates. It need not be ready yet.
    virtual Object *FindReference(const std::string &identifier, const Type &wanted);
    // The reverse, for writing; empty for what no file can name.
    virtual std::string IdentifierOf(const Object &object) const;
    // One line about something wrong in a file.
    virtual void Report(const std::string &problem);

private:
    class Reader;
    class Writer;

    // The content of the asset's file, or what a plain file stands for.
    std::optional<std::string> ReadSource(std::string_view path) const;
    bool HasFile(std::string_view path) const;
    // The innermost archive that stands in for the path, and the path within it.
    std::pair<const Archive *, std::string_view> ArchiveOf(std::string_view path) const;
    void SetAside(std::string_view bundle);
    // None where there is no such file. A broken one has no parts.
    std::shared_ptr<File> Open(std::string_view path);
    bool IsBroken(std::string_view identifier) const;
    void Tell(File &file, const std::string &problem);
    // One that was written since is read anew.
    void ForgetMended(std::string_view identifier);
    void CreateParts(File &file);
    bool CreatePart(File &file, std::string_view key, const Dictionary &fields, class ReadContext &context);
    void ReadParts(File &file);
    void EnableParts(File &file);

    // What lies below the root: the folders in order, and all files by their own names.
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
    // What callers have asked for in vain, to tell it only once.
    std::set<std::string, std::less<>> missing;
    // The file whose fields are being read: it refers to all that are opened meanwhile.
    File *reading = nullptr;
    std::shared_ptr<File> draft;
    std::vector<Owned<DataAsset>> unloaded;
};

}

using namespace Foundation;
