/*
 * Passes a tool's messages to its callback and, filtered by level, to the log. The hash codes
 * cover the settings that decide which resources a tool lists, and currentUrls picks the links for
 * the chosen environment.
 */
#include "LevelEditor/Configuration/PexlarCommonSettings.h"

#include "CommonSdk/Settings/ObjectEditor.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "LevelEditor/Fields/TextLines.h"

namespace LevelEditor {

using Kelvane::CommonSdk::LogLevel;
using Kelvane::CommonSdk::ObjectEditorProperty;

void PexlarCommonSettings::LogMessage(std::string_view message, const Norvex::LogOptions &logOptions) const {
    // The callback gets each message with its own options before the level is checked, so logLevel
    // restricts only the log.
    if (_logAction)
        _logAction(message, logOptions);
    if (logOptions.logLevel < logLevel)
        return;
    // Warn and Error keep their level, and whatever else passes the check is logged as Info.
    const bool isTrouble = logOptions.logLevel == LogLevel::Warn || logOptions.logLevel == LogLevel::Error;
    // The message is an argument and not the format, so braces in its text aren't taken for
    // placeholders.
    Norvex::Services::GetLogger<PexlarCommonSettings>().Log(isTrouble ? logOptions.logLevel : LogLevel::Info, "{0}",
                                                            message);
}

// The factor makes the order count: from 1, adding 2 and then 3 gives 33 and then 1026, but 3 and
// then 2 gives 1056. Overflow just wraps, as size_t is unsigned.
static size_t Combine(size_t hash, size_t other) { return hash * 31 + other; }

// The log level and the description are left out, since changing them doesn't call for a new list
// of resources.
size_t PexlarCommonSettings::GetHashCode() const { return size_t(tavroEnvironment) + 1; }
// Both texts count, so an edit to the links of the environment that isn't chosen changes the hash
// as well.
size_t PexlarCommonURLSettings::GetHashCode() const {
    const std::hash<std::string> hashOf;
    return Combine(Combine(PexlarCommonSettings::GetHashCode(), hashOf(resourceUrlsStaging)),
                   hashOf(resourceUrlsProduction));
}

const std::string &PexlarCommonURLSettings::currentUrls() const {
    // Each environment other than Staging gets the production links.
    return tavroEnvironment == EnvironmentType::Staging ? resourceUrlsStaging : resourceUrlsProduction;
}

void PexlarCommonSettings::Describe(TypeDescription<PexlarCommonSettings> type) {
    type.Base<DataAsset>()
        .Field<&PexlarCommonSettings::tavroEnvironment>(
            "tavroEnvironment",
            ObjectEditorProperty{.Label = "Environment",
                                 .Tooltip =
                                     "Sync to this environment; independent of current environment in BuildDefines"})
        .Field<&PexlarCommonSettings::logLevel>(
            "logLevel", ObjectEditorProperty{.Tooltip = "What is less important isn't told; None keeps quiet"})
        .Fields<&PexlarCommonSettings::description>();
}
DESCRIBED_TYPE(PexlarCommonSettings, "LevelEditor.PexlarCommonSettings")

void PexlarCommonURLSettings::Describe(TypeDescription<PexlarCommonURLSettings> type) {
    type.Base<PexlarCommonSettings>()
        .Field<&PexlarCommonURLSettings::resourceUrlsStaging>(
            "resourceUrlsStaging",
            ObjectEditorProperty{.Label = "On staging",
                                 .Tooltip = "staging resource identifiers to use for cloning; can be ids or urls"},
            TextLines())
        .Field<&PexlarCommonURLSettings::resourceUrlsProduction>(
            "resourceUrlsProduction",
            ObjectEditorProperty{.Label = "In production",
                                 .Tooltip = "production resource identifiers to use for cloning; can be ids or urls"},
            TextLines());
}
DESCRIBED_TYPE(PexlarCommonURLSettings, "LevelEditor.PexlarCommonURLSettings")

}
