#pragma once

#include "CommonSdk/Logging/LogInfo.h"
#include "Foundation/Signal.h"
#include "GameServices/configuration/ConfigChangedArgs.h"
#include "PluginCoreSdk/PluginMessages.h"

namespace Kelvane::PluginCore {

// What a client of a plug-in needs of the game-services client.
class IGSProvider {
public:
    // A handler of the client's configuration change, whose arguments may be none.
    using ConfigHandler = Delegate<void(const std::shared_ptr<gs::configuration::ConfigChangedArgs> &)>;

    virtual ~IGSProvider() = default;
    // The client's own settings. May be none.
    virtual Dictionary GetConfig() const = 0;
    virtual void AddConfigListener(const ConfigHandler &handler) = 0;
    virtual void RemoveConfigListener(const ConfigHandler &handler) = 0;

    // T is the class that logs.
    template <typename T>
    void LogInfo(std::string_view message) const {
        Log(CommonSdk::LogLevel::Info, Type::Of<T>(), message);
    }
    template <typename T>
    void LogDebug(std::string_view message) const {
        Log(CommonSdk::LogLevel::Debug, Type::Of<T>(), message);
    }
    template <typename T>
    void LogWarning(std::string_view message) const {
        Log(CommonSdk::LogLevel::Warn, Type::Of<T>(), message);
    }
    template <typename T>
    void LogError(std::string_view message) const {
        Log(CommonSdk::LogLevel::Error, Type::Of<T>(), message);
    }

private:
    virtual void Log(CommonSdk::LogLevel level, const Type &category, std::string_view message) const = 0;
};

// All but its logging fails with an APIError before the game-services client has been started.
class GSProvider final : public IGSProvider {
public:
    Dictionary GetConfig() const override;
    void AddConfigListener(const ConfigHandler &handler) override;
    void RemoveConfigListener(const ConfigHandler &handler) override;

private:
    void Log(CommonSdk::LogLevel level, const Type &category, std::string_view message) const override;
};

class NullGSProvider final : public IGSProvider {
public:
    Dictionary GetConfig() const override { return nullptr; }
    void AddConfigListener(const ConfigHandler &) override {}
    void RemoveConfigListener(const ConfigHandler &) override {}

private:
    void Log(CommonSdk::LogLevel, const Type &, std::string_view) const override {}
};

// The base of the clients of plug-ins. What the native side logs goes on to the libraries' log.
class AbstractPluginContext : public IPluginContextListener, public Target {
public:
    void OnLogReceived(const PluginLog &log) override;

protected:
    const std::shared_ptr<IGSProvider> gsProvider = std::make_shared<GSProvider>();
};

}
