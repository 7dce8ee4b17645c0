#pragma once

#include "CommonSdk/Logging/LogInfo.h"
#include "Foundation/Signal.h"
#include "GameServices/configuration/ConfigChangedArgs.h"
#include "PluginCoreSdk/PluginMessages.h"

namespace Kelvane::PluginCore {

// What a client of a plug-in needs of the game-services client.
class IGSProvider {
public:
    // Handles a change of the client's configuration. The arguments may be null.
    using ConfigHandler = Delegate<void(const std::shared_ptr<gs::configuration::ConfigChangedArgs> &)>;

    virtual ~IGSProvider() = default;
    // The client's own settings. May be null.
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

// Everything but the logging throws an APIError until the game-services client has been started.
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

// The base class for clients of plug-ins. Passes the native side's log on to the libraries' log.
class AbstractPluginContext : public IPluginContextListener, public Target {
public:
    void OnLogReceived(const PluginLog &log) override;

protected:
    const std::shared_ptr<IGSProvider> gsProvider = std::make_shared<GSProvider>();
};

}
