#pragma once

#include "LevelEditor/Configuration/PexlarConfigMain.h"

#include <functional>

namespace LevelEditor {

// The base of what the tools for the live configuration are set up with.
class PexlarCommonSettings : public DataAsset {
public:
    using EnvironmentType = PexlarConfigMain::TavroEnvironmentInfo::EnvironmentType;
    using LogAction = std::function<void(std::string_view message, const Norvex::LogOptions &options)>;

    // Whoever runs a tool shows its messages.
    const LogAction &logAction() const { return _logAction; }
    void SetLogAction(LogAction action) { _logAction = std::move(action); }
    // The finished text of a report.
    using ResultAction = std::function<void(std::string_view result)>;
    const ResultAction &resultAction() const { return _resultAction; }
    void SetResultAction(ResultAction action) { _resultAction = std::move(action); }
    // Called when somebody has changed a value in an inspector.
    using SettingsUpdateAction = std::function<void(PexlarCommonSettings &settings)>;
    const SettingsUpdateAction &settingsUpdateAction() const { return _settingsUpdateAction; }
    void SetSettingsUpdateAction(SettingsUpdateAction action) { _settingsUpdateAction = std::move(action); }
    // Always to the console of the tool, and into the log from the settings' level on.
    void LogMessage(std::string_view message, const Norvex::LogOptions &logOptions = {}) const;

    // Changes with whatever makes another job of it.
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

// For tools that take a list of resources.
class PexlarCommonURLSettings : public PexlarCommonSettings {
public:
    // Of the environment that is set.
    const std::string &currentUrls() const;
    size_t GetHashCode() const override;

    // Any text with the links or ids in it.
    std::string resourceUrlsStaging;
    std::string resourceUrlsProduction;

    static void Describe(TypeDescription<PexlarCommonURLSettings> type);
};

}
