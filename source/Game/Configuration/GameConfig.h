#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

struct EpisodeUnlockTime {
    int32_t Episode = 0;
    int32_t Timestamp = 0;

    void FromObject(const Value &value);
};

// How far the map reaches, now and by a schedule, and where the game can be downloaded. Times are Unix seconds.
class GameConfig final : public Norvex::AbstractConfigRoot {
public:
    using Schedule = std::vector<EpisodeUnlockTime>;
    // Two to four numbers; 1.2 is not 1.2.0.
    using Version = std::vector<int32_t>;

    // Designers set these in "#game" of content/configuration/lists/configRoots.json.
    std::string androidAppId, amazonAppId, iosAppId;
    std::string androidUrl, amazonUrl, iosUrl, webUrl;

    bool TutorialEnabled = false;
    bool StateSyncOnBoot = false;

    // The last episode of the main map that can be played. MaxEpisodesUnlockedTimestamp tells when it opened.
    int32_t MaxEpisodes() const { return std::max(maxEpisodes, maxAllowedUnlockedEpisode); }
    void SetMaxEpisodes(int32_t value);
    int32_t MaxEpisodesUnlockedTimestamp() const {
        return std::max(maxEpisodesUnlockedTimestamp, maxAllowedUnlockedEpisodeTimestamp);
    }

    // Opens the episodes that the schedule has reached. Ignores entries older than the last one applied, even if they
    // come from a new schedule.
    void RefreshUnlockedEpisodes();
    // Opens the episodes anew once the servers have told the time, since the device's clock may have been wrong.
    void ChooseUnlockedEpisodesAnew();
    // The latest time of the schedule before now, or 0.
    int32_t CurrentUnlockEpisodeTimestamp() const;
    // The earliest time of the schedule after now, or INT32_MAX.
    int32_t NextUnlockEpisodeTimestamp() const;

    // The game's page in the store of this platform.
    std::string GetAppUrl() const;

    void FromObject(const Value &value) override;
    void Check() const override;
    static void Describe(TypeDescription<GameConfig> type);

private:
    void ReadVersionedSchedules(const Value &value);
    // The first schedule for the app's major and minor version, or else the common one.
    const Schedule &GetEpisodeSchedule() const;

    int32_t maxEpisodes = 0;
    int32_t maxEpisodesUnlockedTimestamp = 0;
    Schedule episodeUnlockSchedule;
    Norvex::ConfigMap<Schedule, Version> versionedEpisodeUnlockSchedule;
    // When the schedule last opened episodes, and up to which one.
    int32_t maxAllowedUnlockedEpisodeTimestamp = 0;
    int32_t maxAllowedUnlockedEpisode = 0;
};

}
