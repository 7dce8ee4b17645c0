#pragma once

#include "LevelEditor/Configuration/PexlarConfigMain.h"

#include <functional>

namespace LevelEditor {

// The base class of the settings for tools of the live configuration.
class PexlarCommonSettings : public DataAsset {
public:
    using EnvironmentType = PexlarConfigMain::TavroEnvironmentInfo::EnvironmentType;
    using LogAction = std::function<void(std::string_view message, const Norvex::LogOptions &options)>;

    // The callback that shows the tool's messages. Whoever runs the tool sets it.
    const LogAction &logAction() const { return _logAction; }
    void SetLogAction(LogAction action) { _logAction = std::move(action); }
    // Receives the finished text of a report.
    using ResultAction = std::function<void(std::string_view result)>;
    const ResultAction &resultAction() const { return _resultAction; }
    void SetResultAction(ResultAction action) { _resultAction = std::move(action); }
    // Called when somebody has changed a value in an inspector.
    using SettingsUpdateAction = std::function<void(PexlarCommonSettings &settings)>;
    const SettingsUpdateAction &settingsUpdateAction() const { return _settingsUpdateAction; }
    void SetSettingsUpdateAction(SettingsUpdateAction action) { _settingsUpdateAction = std::move(action); }
    // Writes to the tool's console. Messages of at least the settings' log level also go into the log.
    void LogMessage(std::string_view message, const Norvex::LogOptions &logOptions = {}) const;

    // If the hash code has changed, a tool has to list its resources again.
    virtual size_t GetHashCode() const;

    EnvironmentType tavroEnvironment = EnvironmentType::Staging;
    Kelvane::CommonSdk::LogLevel logLevel = Kelvane::CommonSdk::LogLevel::None;
    std::string description;

    static void Describe(TypeDescription<PexlarCommonSettings> type);

private:
    LogAction _logAction;
    ResultAction _resultAction;
    SettingsUpdateAction _settingsUpdateAction;
};

// Settings for tools that take links to resources.
class PexlarCommonURLSettings : public PexlarCommonSettings {
public:
    // The links for the chosen environment.
    const std::string &currentUrls() const;
    size_t GetHashCode() const override;

    // Any text that contains the links or ids of the resources.
    std::string resourceUrlsStaging;
    std::string resourceUrlsProduction;

    static void Describe(TypeDescription<PexlarCommonURLSettings> type);
};

}
