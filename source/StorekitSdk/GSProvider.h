#pragma once

#include "Foundation/Types.h"
#include "PluginCoreSdk/AbstractPluginContext.h"

namespace Kelvane::StorekitSdk {

// What the store kit needs from the game-services client: its configuration, and a log. With another provider, the
// store kit runs without that client. In the log functions, `category` is the class that logs.
class IGSProvider {
public:
    using ConfigHandler = PluginCore::IGSProvider::ConfigHandler;

    virtual ~IGSProvider() = default;
    // The configuration of the game-services client; may be null.
    virtual Dictionary GetConfig() const = 0;
    virtual void AddConfigListener(const ConfigHandler &handler) = 0;
    virtual void RemoveConfigListener(const ConfigHandler &handler) = 0;
    // Whether the native side checks receipts: the setting "storekit.validateReceipt", by default true.
    virtual bool GetReceiptValidationFlag() const = 0;
    virtual void LogDebug(std::string_view message, const Type &category) const = 0;
    virtual void LogInfo(std::string_view message, const Type &category) const = 0;
    virtual void LogWarning(std::string_view message, const Type &category) const = 0;
    virtual void LogError(std::string_view message, const Type &category) const = 0;
};

// Uses the game-services client. Everything but the logging throws an APIError until that has been started.
class GSProvider final : public IGSProvider {
public:
    Dictionary GetConfig() const override { return provider.GetConfig(); }
    // Ignores a handler that was added already.
    void AddConfigListener(const ConfigHandler &handler) override;
    void RemoveConfigListener(const ConfigHandler &handler) override { provider.RemoveConfigListener(handler); }
    bool GetReceiptValidationFlag() const override;
    void LogDebug(std::string_view message, const Type &category) const override;
    void LogInfo(std::string_view message, const Type &category) const override;
    void LogWarning(std::string_view message, const Type &category) const override;
    void LogError(std::string_view message, const Type &category) const override;

private:
    PluginCore::GSProvider provider;
};

class NullGSProvider : public IGSProvider {
public:
    Dictionary GetConfig() const override { return nullptr; }
    void AddConfigListener(const ConfigHandler &) override {}
    void RemoveConfigListener(const ConfigHandler &) override {}
    bool GetReceiptValidationFlag() const override { return true; }
    void LogDebug(std::string_view, const Type &) const override {}
    void LogInfo(std::string_view, const Type &) const override {}
    void LogWarning(std::string_view, const Type &) const override {}
    void LogError(std::string_view, const Type &) const override {}
};

// Writes to the log of the other client libraries.
class CommonLoggerGSProvider final : public NullGSProvider {
public:
    void LogDebug(std::string_view message, const Type &category) const override;
    void LogInfo(std::string_view message, const Type &category) const override;
    void LogWarning(std::string_view message, const Type &category) const override;
    void LogError(std::string_view message, const Type &category) const override;
};

struct GSProviderResolver {
    // Returns the provider for the common log service if the game has enabled that, otherwise a GSProvider.
    static std::shared_ptr<IGSProvider> InitGSProvider();
};

}
