/*
 * Reads the settings of the achievements, one AchievementModelConfig for each key. The root is
 * checked before anything is cleared, so a damaged root leaves the former entries in place,
 * whereas a damaged entry is replaced by a default one and the others are still read.
 */
#include "Game/Achievements/AchievementsConfig.h"

#include "Engine/Services/Configuration/ConfigReader.h"
#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Errors.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

void AchievementModelConfig::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("name", name, As::ConvertedText)
        .Read("id", id, As::ConvertedText)
        .Read("isActive", isActive)
        .Read("source", source)
        .ReadWith("data", [this](const Value &given) {
            // Anything but a dictionary is ignored, and the field keeps the value it had.
            if (given.IsDictionary())
                data = given.Clone().AsDictionary();
        });
}

void AchievementsConfig::FromObject(const Value &value) {
    if (!value.IsDictionary()) {
        Services::GetLogger<AchievementsConfig>().Error(
            "The configuration of the achievements is damaged: those that run go on");
        return;
    }
    // Entries whose key is gone from the new configuration vanish from the map here.
    modelConfigs.clear();
    for (const auto &[key, entry] : value.AsDictionary()) {
        const auto config = std::make_shared<AchievementModelConfig>();
        try {
            // Null isn't counted as damage. A number or a text, say, throws and ends in the
            // handler below.
            if (!entry.IsDictionary() && !entry.IsNull())
                throw CastError(Format("The achievement {0} is no dictionary", key));
            config->FromObject(entry);
            modelConfigs[std::string(key)] = config;
        } catch (...) {
            CaughtExceptionLogger::Error<AchievementsConfig>();
            // A fresh object is stored because the failed one may be half read: had "isActive"
            // been read as true before a later field threw, the entry would otherwise stay on.
            modelConfigs[std::string(key)] = std::make_shared<AchievementModelConfig>();
        }
    }
}

void AchievementsConfig::Describe(TypeDescription<AchievementsConfig> type) {
    type.Mark(ConfigRootAttribute{std::string(KEY)});
}
DESCRIBED_TYPE(AchievementsConfig, "Tarrowby.AchievementsConfig")
DESCRIBED_TYPE(ConfigRootHandler<AchievementsConfig>, "Tarrowby.AchievementsConfigHandler")
DESCRIBED_ENUM(AchievementConfigSource, "Tarrowby.AchievementConfigSource", {"Local", AchievementConfigSource::Local},
               {"Remote", AchievementConfigSource::Remote}, {"Debug", AchievementConfigSource::Debug})

}
