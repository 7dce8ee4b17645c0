#pragma once

#include "CommonSdk/Collections/CopyItems.h"
#include "Foundation/Bytes.h"

#include <filesystem>
#include <map>
#include <ranges>

namespace Kelvane::CommonSdk {

// A few texts by key that outlive the process. It is read whole at its first use, and every change is written at once.
// What the disk refuses is logged, and holds in memory all the same. It belongs to one thread.
class IStorageDictionary {
public:
    using Map = std::map<std::string, std::string, std::less<>>;

    virtual ~IStorageDictionary() = default;

    virtual const Map &Entries() = 0;
    // None removes the key.
    virtual void Set(const std::string &key, const std::optional<std::string> &value) = 0;
    // Whether it was there.
    virtual bool Remove(const std::string &key) = 0;

    // A missing key is a MissingKeyError.
    const std::string &operator[](std::string_view key);
    std::optional<std::string> TryGetValue(std::string_view key);
    bool ContainsKey(std::string_view key) { return Entries().contains(key); }
    bool Contains(std::string_view key, std::string_view value) { return TryGetValue(key) == value; }
    size_t Count() { return Entries().size(); }
    auto Keys() { return std::views::keys(Entries()); }
    auto Values() { return std::views::values(Entries()); }
    void CopyTo(std::span<std::pair<std::string, std::string>> array, size_t index) {
        CopyItems(Entries(), Count(), array, index);
    }
    static constexpr bool IsReadOnly() { return false; }

    // A key that is there already is a DuplicateKeyError.
    void Add(const std::string &key, const std::string &value);
    // Only while it has that value.
    bool Remove(const std::string &key, std::string_view value) { return Contains(key, value) && Remove(key); }
    void Clear();
};

class IStorageDictionaryFactory {
public:
    virtual ~IStorageDictionaryFactory() = default;

    // A new object at every call, which does not see what the others of its namespace change.
    virtual std::shared_ptr<IStorageDictionary> Create(const std::string &nspace) = 0;
    virtual bool Exists(const std::string &nspace) = 0;
    virtual void Delete(const std::string &nspace) = 0;
};

// The copy in memory, before any storage.
class AbstractStorageDictionary : public IStorageDictionary {
public:
    const std::string &Nspace() const { return nspace; }

    const Map &Entries() override { return Loaded(); }
    void Set(const std::string &key, const std::optional<std::string> &value) override;
    using IStorageDictionary::Remove;
    bool Remove(const std::string &key) override;

protected:
    explicit AbstractStorageDictionary(std::string nspace) : nspace(std::move(nspace)) {}

private:
    virtual void LoadFromStorage(Map &me) = 0;
    virtual void SaveToStorage(const std::string &key, const std::string &value) = 0;
    virtual void RemoveFromStorage(const std::string &key) = 0;

    Map &Loaded();

    const std::string nspace;
    Map impl;
    bool initialized = false;
};

// A directory with a file for each key.
class FileSystemStorageDictionary : public AbstractStorageDictionary {
public:
    // Older versions left it there; it is no key.
    static constexpr std::string_view VersionFile = ".b64url";

    FileSystemStorageDictionary(std::string nspace, std::filesystem::path rootPath);

private:
    void LoadFromStorage(Map &me) override;
    void SaveToStorage(const std::string &key, const std::string &value) override;
    void RemoveFromStorage(const std::string &key) override;

    const std::filesystem::path rootPath;
};

class FileSystemStorageDictionaryFactory : public IStorageDictionaryFactory {
public:
    explicit FileSystemStorageDictionaryFactory(std::filesystem::path rootPath) : rootPath(std::move(rootPath)) {}

    // An empty namespace is an ArgumentError.
    std::shared_ptr<IStorageDictionary> Create(const std::string &nspace) override;
    bool Exists(const std::string &nspace) override;
    void Delete(const std::string &nspace) override;

    // How namespaces and keys are named on the disk: Base64 with "_" in place of "/".
    static std::string FileSafeToBase64(ByteView bytes);
    static Bytes FileSafeFromBase64(std::string_view text);

private:
    const std::filesystem::path rootPath;
};

}
