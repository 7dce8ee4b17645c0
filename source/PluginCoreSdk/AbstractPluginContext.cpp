/*
 * Ties the clients of plug-ins to the game-services client and to the libraries' log. Settings and
 * listeners go through the API object, which is fetched anew at each call, while log lines go to a
 * logger named after the class that logs.
 */
#include "PluginCoreSdk/AbstractPluginContext.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "GameServices/Client.h"
#include "GameServices/GS.h"
#include "GameServices/configurationv2/ConfigurationV2.h"

namespace Kelvane::PluginCore {

Dictionary GSProvider::GetConfig() const { return gs::GS::Api().ConfigV2().Gs(); }

void GSProvider::AddConfigListener(const ConfigHandler &handler) { gs::GS::Api().OnConfigChange.Add(handler); }

void GSProvider::RemoveConfigListener(const ConfigHandler &handler) { gs::GS::Api().OnConfigChange.Remove(handler); }

void GSProvider::Log(CommonSdk::LogLevel level, const Type &category, std::string_view message) const {
    CommonSdk::LoggerManager::GetLogger(category.FullName()).Log(level, nullptr, message);
}

// Passes on only the message, under the name of this base class even for derived ones. Six
// severities become four levels: VERBOSE joins DEBUG, and ASSERT joins ERROR.
void AbstractPluginContext::OnLogReceived(const PluginLog &log) {
    switch (log.Severity) {
    case LogSeverity::VERBOSE:
    case LogSeverity::DEBUG:
        return gsProvider->LogDebug<AbstractPluginContext>(log.Message);
    case LogSeverity::INFO:
        return gsProvider->LogInfo<AbstractPluginContext>(log.Message);
    case LogSeverity::WARNING:
        return gsProvider->LogWarning<AbstractPluginContext>(log.Message);
    case LogSeverity::ERROR:
    case LogSeverity::ASSERT:
        return gsProvider->LogError<AbstractPluginContext>(log.Message);
    }
}

}
