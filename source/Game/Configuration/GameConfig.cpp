/*
 * Decides how many episodes are open and keeps that up to date as the configuration, the clock and
 * the world change. Two sources count, a fixed number and a schedule of episodes with times, and
 * the higher one holds. Parsing only stores values; the handler at the end then applies the time
 * scale, sends events and has the schedule looked at again. A schedule written for the app's
 * version takes the place of the common one. Check compares the episodes up to the highest
 * configured one with the map's content files.
 */
#include "Game/Configuration/GameConfig.h"

#include "Game/Events/MapEvents.h"

#include "Engine/Services/Bootable.h"
#include "Engine/Services/Configuration/BaseConfiguration.h"
#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Format.h"
#include "Foundation/LastHeardTime.h"
#include "Foundation/Text.h"
#include "Hostside/Device/AppVersion.h"
#include "Hostside/Device/Platform.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Tarrowby {

using namespace Norvex;

// Splits the text at its dots, so "1.12.3" gives {1, 12, 3}. A part that is no number becomes -1
// and is then rejected together with the negative ones, so both end in the same FormatError.
// Callers rely on getting at least two numbers.
static GameConfig::Version ParseAppVersion(std::string_view text) {
    GameConfig::Version version;
    for (const std::string &part : Split(text, '.'))
        version.push_back(TryParse<int32_t>(part).value_or(-1));
    // The size is tested first, because an empty list has no minimum.
    if (version.size() < 2 || version.size() > 4 || std::ranges::min(version) < 0)
        throw FormatError(Format("\"{0}\" is no version", text));
    return version;
}

void EpisodeUnlockTime::FromObject(const Value &value) {
    ConfigReader(value).Read("episode", Episode).Read("timestamp", Timestamp);
}

// Only reads the values, since tools call this to try changes out. GameConfigHandler applies them to the running game.
void GameConfig::FromObject(const Value &value) {
    // The time scale is converted here, but the result is dropped. UpdateRoot reads the key again
    // and sets the scale.
    ConfigReader(value)
        .Read("episodeUnlockSchedule", episodeUnlockSchedule)
        .ReadWith("versionedEpisodeUnlockSchedule", [&](const Value &all) { ReadVersionedSchedules(all); })
        .Read("maxEpisodes", maxEpisodes)
        .Read("maxEpisodesUnlockedTimestamp", maxEpisodesUnlockedTimestamp)
        .Read("tutorialEnabled", TutorialEnabled)
        .Read("stateSyncOnBoot", StateSyncOnBoot)
        .ReadWith("timeScale", [](const Value &scale) { ConfigReader::To<float>(scale); });
}

// A value that is no dictionary leaves the old schedules in place, while a dictionary replaces
// them all, even if it is empty.
void GameConfig::ReadVersionedSchedules(const Value &value) {
    if (!value.IsDictionary())
        return;
    versionedEpisodeUnlockSchedule.clear();
    for (const auto &[name, schedule] : value.AsDictionary()) {
        // Two names that parse to the same version count as one, and the first is kept.
        if (const Version version = ParseAppVersion(name); !versionedEpisodeUnlockSchedule.contains(version))
            ConfigReader::Into(schedule, versionedEpisodeUnlockSchedule[version]);
    }
}

// Sends the event even if the number stays the same. MaxEpisodes may still return a higher one if
// the schedule has opened more.
void GameConfig::SetMaxEpisodes(int32_t value) {
    maxEpisodes = value;
    if (const auto events = Services::Event())
        events->Dispatch<MaxEpisodesChanged>();
}

const GameConfig::Schedule &GameConfig::GetEpisodeSchedule() const {
    const Version app = ParseAppVersion(AppVersion::Current());
    for (const auto &[version, schedule] : versionedEpisodeUnlockSchedule) {
        // Only the first two numbers count, so app 1.4.7 takes a schedule for 1.4 or for 1.4.2. A
        // matching schedule is used even if it is empty; the common one doesn't fill in for it.
        if (version[0] == app[0] && version[1] == app[1])
            return schedule;
    }
    return episodeUnlockSchedule;
}

void GameConfig::RefreshUnlockedEpisodes() {
    // LastHeardTime counts milliseconds, the schedule seconds.
    const int64_t now = LastHeardTime::Now() / 1000;
    for (const EpisodeUnlockTime &entry : GetEpisodeSchedule()) {
        // With the entries (5, 100), (6, 200) and (7, 300) at time 250, the first two are applied
        // in turn and episode 6 stays. The second condition keeps an older entry from undoing a
        // newer one when the list isn't sorted. Of two entries with the same time, the later one
        // in the list wins, even if its episode is lower.
        if (entry.Timestamp <= now && entry.Timestamp >= maxAllowedUnlockedEpisodeTimestamp) {
            maxAllowedUnlockedEpisode = entry.Episode;
            maxAllowedUnlockedEpisodeTimestamp = entry.Timestamp;
        }
    }
}

void GameConfig::ChooseUnlockedEpisodesAnew() {
    // Without this reset, an entry applied under a clock that ran fast would block all entries
    // with earlier times.
    maxAllowedUnlockedEpisode = maxAllowedUnlockedEpisodeTimestamp = 0;
    RefreshUnlockedEpisodes();
    if (const auto events = Services::Event())
        events->Dispatch<MaxEpisodesChanged>();
}

// Looks at the schedule alone, whether or not RefreshUnlockedEpisodes has applied it. An entry due
// in this very second counts neither here nor in NextUnlockEpisodeTimestamp.
int32_t GameConfig::CurrentUnlockEpisodeTimestamp() const {
    const int64_t now = DateTimeUtil::GetUnixTime();
    int32_t latest = 0;
    for (const EpisodeUnlockTime &entry : GetEpisodeSchedule()) {
        if (entry.Timestamp < now)
            latest = std::max(latest, entry.Timestamp);
    }
    return latest;
}

int32_t GameConfig::NextUnlockEpisodeTimestamp() const {
    const int64_t now = DateTimeUtil::GetUnixTime();
    int32_t earliest = std::numeric_limits<int32_t>::max();
    for (const EpisodeUnlockTime &entry : GetEpisodeSchedule()) {
        if (entry.Timestamp > now)
            earliest = std::min(earliest, entry.Timestamp);
    }
    return earliest;
}

std::string GameConfig::GetAppUrl() const {
    if (Platform::IsIOS)
        return iosUrl + iosAppId;
    // Off iOS and Android, the address is complete as configured and gets no app id.
    if (!Platform::IsAndroid)
        return webUrl;
    return Platform::IsAmazon || Platform::IsFlexion ? amazonUrl + amazonAppId : androidUrl + androidAppId;
}

// Throws if an episode has no island of its own: it would be played on a spare one, with old levels.
void GameConfig::Check() const {
    // Covers the schedules of all versions, not just the one for this app, so the content must
    // reach the highest episode that any of them names.
    int32_t last = maxEpisodes;
    const auto look = [&](const Schedule &schedule) {
        for (const EpisodeUnlockTime &entry : schedule)
            last = std::max(last, entry.Episode);
    };
    look(episodeUnlockSchedule);
    for (const auto &[version, schedule] : versionedEpisodeUnlockSchedule)
        look(schedule);
    const ContentLoader &content = ContentLoader::Current();
    const std::optional<std::string> mapping = content.LoadText("map/roots/islandMapping.json");
    // Without the mapping file there is nothing to compare with, and the check passes.
    if (!mapping)
        return;
    constexpr std::string_view dictionary = "map/world/IslandDictionary.json";
    const std::string listed = content.LoadText(dictionary).value_or("");
    std::string texts;
    for (const std::string &file : BaseConfigurationFiles(content, "texts"))
        texts += content.LoadText(file).value_or("");
    // The quotes belong to the searched text. Without them, episode 1 would be found in
    // "episode_name_12".
    const auto nameOf = [](int32_t episode) { return Format("\"episode_name_{0}\"", episode); };
    for (int32_t episode = 1; episode <= last; ++episode)
        if (!Contains(*mapping, Format("\"map{0}\"", episode)) || !Contains(texts, nameOf(episode)))
            throw FormatError(Format("Episode {0} has no island with a name", episode));
    // This loop comes second, so a missing map or name of any episode is reported before a gap in
    // the dictionary. If the dictionary can't be loaded, its text is empty and the first episode
    // throws.
    for (int32_t episode = 1; episode <= last; ++episode)
        if (!Contains(listed, nameOf(episode)))
            throw FormatError(Format("{0} lacks the island of episode {1}", dictionary, episode));
}

void GameConfig::Describe(TypeDescription<GameConfig> type) {
    type.Fields<&GameConfig::androidAppId, &GameConfig::amazonAppId, &GameConfig::iosAppId, &GameConfig::androidUrl,
                &GameConfig::amazonUrl, &GameConfig::iosUrl, &GameConfig::webUrl>()
        .Mark(ConfigRootAttribute{"game"});
}
DESCRIBED_TYPE(GameConfig, "Tarrowby.GameConfig")

// Opens due episodes after every reading of the configuration, and whenever a world is loaded.
class GameConfigHandler final : public ConfigRootHandler<GameConfig>, public IInitializable {
public:
    void Initialize(const Dictionary &config) override {
        ConfigRootHandler::Initialize(config);
        // The other Initialize uses the event service without a null test, so it waits until the
        // app is initialized.
        RootProjectContext::OnAppInitialized().Add(Delegate(this, &GameConfigHandler::OnAppInitialized));
        ServersTime::BecameKnown().Add({this, [this](TimeSpan) { Data()->ChooseUnlockedEpisodesAnew(); }});
    }
    void Initialize() override {
        Services::Event()->AddEventHandler<LoadWorld>(this, &GameConfigHandler::RefreshEpisodes);
    }
    void UpdateRoot(const Dictionary &config) override {
        ConfigRootHandler::UpdateRoot(config);
        const Value *const changed = config.Find(RootKey());
        // If the update doesn't hold this root, an empty value stands in for it and the lookups
        // find nothing. The episodes are refreshed all the same.
        const ConfigReader root(changed ? *changed : Value());
        root.ReadWith("timeScale", [](const Value &scale) { FrameTime::SetScale(ConfigReader::To<float>(scale)); });
        if (const auto events = Services::Event(); events && root.Find("maxEpisodes"))
            events->Dispatch<MaxEpisodesChanged>();
        RefreshEpisodes();
    }

    static void Describe(TypeDescription<GameConfigHandler> type) {
        type.Base<ConfigRootHandler<GameConfig>>().Interface<IInitializable>();
    }

private:
    void OnAppInitialized() {
        // Removed first, so that a second signal can't add the handler for loaded worlds twice.
        RootProjectContext::OnAppInitialized().Remove(Delegate(this, &GameConfigHandler::OnAppInitialized));
        Initialize();
    }
    void RefreshEpisodes() { Data()->RefreshUnlockedEpisodes(); }
};
DESCRIBED_TYPE(GameConfigHandler, "Tarrowby.GameConfigHandler")

}
