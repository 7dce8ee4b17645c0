#pragma once

#include "Foundation/Object.h"

#include <concepts>

namespace Foundation {

class DataAsset;
class ReadContext;

// Makes an asset at run time, without a file.
template <typename T>
Owned<T> CreateAsset(std::string name = {});
// An independent asset with the same fields. Records and values are copied with it, the assets it refers to are not.
Owned<DataAsset> CopyOf(const DataAsset &asset);

// An object that designers write in a file below content/: settings, definitions, models. There is one live instance of
// each, compared by identity; it may carry run-time state, which neither files nor copies have.
class DataAsset : public Object {
public:
    ~DataAsset() override;

    // The path below content/ without its extension, followed by "#name" for a further asset in the same file. Empty
    // for an asset that was made at run time.
    const std::string &Identifier() const { return identifier; }

    static void Describe(TypeDescription<DataAsset> type);

protected:
    // Reads the fields from the file's content. A class whose files have another form can override this.
    virtual void ReadFrom(const Dictionary &content, ReadContext &context);
    // Called after the fields were read from a file or copied from another asset. Build here what depends on them.
    virtual void OnLoaded() {}
    // Called once, when the asset is ready for use: after OnLoaded if there is anything to load.
    virtual void OnEnabled() {}
    // Called before the fields are written to a file.
    virtual void OnSaving() {}

private:
    friend class AssetLoader;
    template <typename T>
    friend Owned<T> CreateAsset(std::string name);
    friend Owned<DataAsset> CopyOf(const DataAsset &asset);

    std::string identifier;
};

template <typename T>
Owned<T> CreateAsset(std::string name) {
    Owned<T> asset(new T);
    asset->SetName(std::move(name));
    static_cast<DataAsset &>(*asset).OnEnabled();
    return asset;
}

template <std::derived_from<DataAsset> T>
Owned<T> CopyOf(const T &asset) {
    return Owned<T>(static_cast<T *>(CopyOf(static_cast<const DataAsset &>(asset)).release()));
}

// Names an asset without loading it. Files write it as the asset's identifier, configuration as a dictionary with
// "guid" and "subAssetName".
class WeakReference {
public:
    WeakReference() = default;
    explicit WeakReference(std::string guid, std::string subAssetName = {})
        : guid(std::move(guid)), subAssetName(std::move(subAssetName)) {}

    const std::string &GUID() const { return guid; }
    void SetGUID(std::string value) { guid = std::move(value); }
    const std::string &SubAssetName() const { return subAssetName; }
    void SetSubAssetName(std::string value) { subAssetName = std::move(value); }
    bool IsEmpty() const { return guid.empty(); }

    // Returns text of the form "characters/robin#portrait".
    std::string Identifier() const;

    static WeakReference FromValue(const Value &value);
    Value ToValue() const;

    bool operator==(const WeakReference &) const = default;

private:
    std::string guid;
    std::string subAssetName;
};

}

using namespace Foundation;
