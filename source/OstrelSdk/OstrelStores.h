#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>

// The places that keep the device's identifier: some in the app's own data, and one on the phone, which outlasts the
// app.
namespace Kelvane::OstrelSdk {

using Identifier = std::optional<std::string>;

class IOstrelLocalPersister {
public:
    virtual ~IOstrelLocalPersister() = default;
    // Returns nullopt if it finds no valid identifier.
    virtual Identifier Get() = 0;
    virtual void Put(const Identifier &identifier) = 0;
    virtual void Delete() = 0;
};

class FileSystemOstrelPersister : public IOstrelLocalPersister {
public:
    explicit FileSystemOstrelPersister(std::filesystem::path ostrelPath) : ostrelPath(std::move(ostrelPath)) {}
    Identifier Get() override;
    void Put(const Identifier &identifier) override;
    void Delete() override { std::filesystem::remove(ostrelPath); }

private:
    const std::filesystem::path ostrelPath;
};

// If the file has no identifier, copies the one from an older store, which stays as it is.
class LegacyLocalOstrelPersister final : public FileSystemOstrelPersister {
public:
    LegacyLocalOstrelPersister(std::filesystem::path ostrelPath, std::shared_ptr<IOstrelLocalPersister> wrapped)
        : FileSystemOstrelPersister(std::move(ostrelPath)), wrapped(std::move(wrapped)) {}
    Identifier Get() override;

private:
    const std::shared_ptr<IOstrelLocalPersister> wrapped;
};

class StoredPrefsOstrelPersister final : public IOstrelLocalPersister {
public:
    static constexpr std::string_view Key = "gs.ostrel";

    Identifier Get() override;
    void Put(const Identifier &identifier) override;
    void Delete() override;
};

class NullOstrelLocalPersister final : public IOstrelLocalPersister {
public:
    Identifier Get() override { return {}; }
    void Put(const Identifier &) override {}
    void Delete() override {}
};

class IOstrelNative {
public:
    virtual ~IOstrelNative() = default;
    virtual Identifier GetOstrel() = 0;
    virtual void PutOstrel(const Identifier &identifier) = 0;
    virtual Identifier GenerateOstrel() = 0;
    virtual void DeleteOstrel() = 0;
};

class AbstractOstrelNative : public IOstrelNative {
public:
    // A random UUID.
    Identifier GenerateOstrel() override;
};

// The phone's plug-in, which is found by its name.
class IOstrelPlugin {
public:
    static constexpr std::string_view ClassName = "com.pelloq.providermanager.OstrelManager";

    virtual ~IOstrelPlugin() = default;
    virtual Identifier getOstrel() = 0;
    virtual void putOstrel(const Identifier &identifier) = 0;
};

class OstrelAndroid final : public AbstractOstrelNative {
public:
    // Without the plug-in, the first call that needs it throws an InvalidOperationError.
    Identifier GetOstrel() override { return Plugin().getOstrel(); }
    void PutOstrel(const Identifier &identifier) override { Plugin().putOstrel(identifier); }
    // A random UUID in upper case.
    Identifier GenerateOstrel() override;
    void DeleteOstrel() override { PutOstrel({}); }

private:
    IOstrelPlugin &Plugin();

    std::shared_ptr<IOstrelPlugin> ostrelObj;
};

class NullOstrelNative final : public IOstrelNative {
public:
    Identifier GetOstrel() override { return {}; }
    void PutOstrel(const Identifier &) override {}
    Identifier GenerateOstrel() override { return {}; }
    void DeleteOstrel() override {}
};

}
