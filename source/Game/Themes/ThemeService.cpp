/*
 * Keeps the current theme of the configured schedule in themeConfig, fetches its bundles and hands
 * out its containers. A new config, the arrival of the server's time or the passing of themeEnd
 * can lead to OnConfigChange, which picks a theme, stores its name and starts the downloads. When
 * the last bundle has come, some containers are preloaded and the other themes' bundles are
 * requested. Listeners hear of a change only through UpdateTheme, which also empties the container
 * cache. Every choice has a number, which late answers compare before they change any state.
 */
#include "Game/Themes/ThemeService.h"

#include "Game/Player/ThemeStateData.h"
#include "Game/Player/User.h"
#include "Game/Themes/EventThemeData.h"
#include "Game/Themes/LevelThemeData.h"
#include "Game/Themes/MapThemeData.h"
#include "Game/Themes/StoreThemeData.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Configuration/ConfigChangeEvent.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/TimeLeft.h"
#include "Hostside/Bundles/AssetBundle.h"

namespace Tarrowby {

using Norvex::Services;

// The span only borrows the config's list, so use it at once and copy a theme that has to stay, as
// Choose and Keep do.
static std::span<const ThemeConfig> ScheduledThemes() {
    const auto *config = Services::Config()->Get<ThemeSetConfig>();
    return config ? config->Themes : std::span<const ThemeConfig>();
}

ThemeService::ThemeService() : themeStateData(Norvex::ServiceRef<BaseUser>()->GetComponent<ThemeStateData>()) {
    Services::Event()->AddEventHandler<Norvex::ConfigChangeEvent>(this, &ThemeService::OnConfigChange);
    ServersTime::BecameKnown().Add(Delegate(this, &ThemeService::OnTimeKnown));
    // Makes the first choice, since the handlers above only report later changes. Without a
    // ThemeStateData it returns at once, and the usual look stays.
    OnConfigChange();
    Norvex::SecondTicker::Follow({this, &ThemeService::OnSecondTick});
}

bool ThemeService::IsThemeDataReady() const {
    // Counts entries of the map, not different bundles: a bundle named under two keys is requested
    // twice and counted twice. One failed download keeps the theme from becoming ready.
    return themeConfig && downloadedBundleCount == themeConfig->FeatureDataMap.size();
}

bool ThemeService::ThemeDataMappingExists(const std::string &key) const {
    if (!IsThemeActive())
        return false;
    const auto found = themeConfig->FeatureDataMap.find(key);
    return found != themeConfig->FeatureDataMap.end() && !found->second.empty();
}

int32_t ThemeService::ThemeStartTime() const {
    return IsThemeActive() ? int32_t(themeConfig->StartTime) : DEFAULT_THEME_START;
}

std::string ThemeService::ThemeName() const {
    return themeStateData ? themeStateData->ThemeName() : std::string(DEFAULT_THEME_NAME);
}

// --- Choosing ---

void ThemeService::OnSecondTick() {
    if (SecondsLeft(themeEnd) >= 0)
        return;
    // Set here because OnConfigChange sees no change if the following theme has the same name and
    // the same map.
    themeDataChanged = true;
    OnConfigChange();
}

// Chooses the theme again, by the server's time. Usually it stays the same, and what was loaded for it is kept.
void ThemeService::OnTimeKnown(TimeSpan) {
    // Choose also sets themeEnd, which matters even if the theme stays: Keep knows only that
    // theme's own end, while Choose also minds the start of the next one.
    const std::optional<ThemeConfig> chosen = Choose();
    if ((chosen ? chosen->StartTime : 0) != (themeConfig ? themeConfig->StartTime : 0))
        OnConfigChange();
}

void ThemeService::OnConfigChange() {
    if (!themeStateData)
        return;
    // Only the loss of a theme or a different map is noticed here. A theme that follows the usual
    // look is noticed in StoreName, by its name.
    const std::optional<ThemeConfig> previous = std::exchange(themeConfig, ServersTime::IsKnown() ? Choose() : Keep());
    if (previous && (!themeConfig || themeConfig->FeatureDataMap != previous->FeatureDataMap))
        themeDataChanged = true;
    StoreName();
    // Must come before the downloads start, because their callbacks capture the new number.
    ++choice;
    downloadedBundleCount = 0;
    currentThemeBundleStatus.clear();
    if (themeConfig)
        DownloadBundlesForTheme();
}

std::optional<ThemeConfig> ThemeService::Choose() {
    const int64_t now = Norvex::DateTimeUtil::GetUnixTime();
    std::optional<ThemeConfig> chosen;
    int64_t next = NoEnd;
    for (const ThemeConfig &theme : ScheduledThemes()) {
        // The latest start wins, and of equal starts the first in the list. Say it is 1700000500,
        // A began at 1700000000, B ran from 1700000300 to 1700000400, and C starts at 1700000800.
        // B replaces A and is then dropped because it has ended, so nothing is chosen and themeEnd
        // is 1700000800, when C is due.
        if (theme.StartTime > now)
            next = std::min(next, theme.StartTime);
        else if (theme.StartTime > (chosen ? chosen->StartTime : DEFAULT_THEME_START))
            chosen = theme;
    }
    if (chosen && chosen->EndTime != 0 && chosen->EndTime < now)
        chosen.reset();
    themeEnd = chosen && chosen->EndTime != 0 ? std::min(chosen->EndTime, next) : next;
    return chosen;
}

std::optional<ThemeConfig> ThemeService::Keep() {
    themeEnd = NoEnd;
    for (const ThemeConfig &theme : ScheduledThemes()) {
        // The start must match too, so that another run under the same name isn't taken for the
        // one that was stored.
        if (theme.ThemeName != themeStateData->ThemeName() || theme.StartTime != themeStateData->LastKnownThemeStart())
            continue;
        themeEnd = theme.EndTime != 0 ? theme.EndTime : NoEnd;
        return theme;
    }
    return std::nullopt;
}

void ThemeService::StoreName() {
    const std::string name = themeConfig ? themeConfig->ThemeName : std::string(DEFAULT_THEME_NAME);
    const bool isNew = name != themeStateData->ThemeName();
    // A theme's start is stored even if its name is unchanged, because Keep compares both.
    if (themeConfig || isNew)
        themeStateData->SetLastKnownThemeStart(themeConfig ? int32_t(themeConfig->StartTime) : DEFAULT_THEME_START);
    if (!isNew)
        return;
    themeDataChanged = true;
    themeStateData->SetThemeName(name);
    const Norvex::AbstractUntypedDictionaryWrapper user(Services::Client()->State(), "user");
    // Read before Set overwrites it. The result waits in themeSeenFirstTime until UpdateTheme
    // passes it to the listeners.
    themeSeenFirstTime = user.Get<std::string>("currentTheme", "") != name;
    user.Set("currentTheme", name);
}

void ThemeService::UpdateTheme() {
    // The flag is cleared before the listeners run, so a change that arises meanwhile is kept for
    // the next call.
    if (!std::exchange(themeDataChanged, false))
        return;
    themeDataContainers.clear();
    RaiseThemeDataChanged(std::exchange(themeSeenFirstTime, false));
}

// --- Downloading ---

void ThemeService::DownloadBundlesForTheme() {
    for (const auto &[key, bundle] : themeConfig->FeatureDataMap) {
        currentThemeBundleStatus[bundle] = false;
        const auto onEnded = [this, askedIn = choice, name = bundle](bool hasCome) {
            if (hasCome && askedIn == choice)
                OnBundleDownloaded(name);
        };
        Services::Asset()->DownloadBundle(bundle, {this, onEnded});
    }
}

void ThemeService::OnBundleDownloaded(const std::string &bundle) {
    currentThemeBundleStatus[bundle] = true;
    ++downloadedBundleCount;
    if (!IsThemeDataReady())
        return;
    PreloadThemeData();
    DownloadRemainingThemeBundles();
}

void ThemeService::DownloadRemainingThemeBundles() const {
    for (const ThemeConfig &theme : ScheduledThemes()) {
        // Skips the current theme, and any other that uses the same bundles under the same keys.
        if (theme.FeatureDataMap == themeConfig->FeatureDataMap)
            continue;
        for (const auto &[key, bundle] : theme.FeatureDataMap)
            Services::Asset()->DownloadBundle(bundle, {});
    }
}

// --- Loading ---

void ThemeService::PreloadThemeData() {
    for (const Type *container :
         {&Type::Of<TitleScreenThemeData>(), &Type::Of<StoreBundleThemeData>(), &Type::Of<CollectionTimeThemeData>(),
          &Type::Of<BlockThemeData>(), &Type::Of<BlockTileThemeData>()}) {
        if (themeConfig->FeatureDataMap.contains(std::string(container->Name())))
            LoadFirstAsset(*container, {});
    }
}

void ThemeService::LoadContainer(const Type &type, const ContainerCallback &callback, Priority) {
    if (!IsThemeActive())
        return callback(nullptr);
    // The lookup adds an empty entry for a type that is new to the map, which then counts as not
    // cached.
    if (DataAsset *cached = themeDataContainers[&type].Get())
        return callback(cached);
    if (!IsThemeDataReady() || !ThemeDataMappingExists(std::string(type.Name())))
        return callback(nullptr);
    LoadFirstAsset(type, callback);
}

static DataAsset *FirstAssetIn(const AssetBundle &bundle, const Type &type) {
    const std::vector<std::string> files = ContentLoader::Current().FindAll(bundle.Name(), type);
    return files.empty() ? nullptr : dynamic_cast<DataAsset *>(bundle.LoadAsset(files.front(), type));
}

void ThemeService::LoadFirstAsset(const Type &container, const ContainerCallback &callback) {
    const auto onLoaded = [this, askedIn = choice, &container, callback](AssetBundle *bundle) {
        DataAsset *first = bundle ? FirstAssetIn(*bundle, container) : nullptr;
        // A late asset still goes to its caller, but must not enter the cache of a newer theme.
        if (first && askedIn == choice)
            themeDataContainers[&container] = first;
        callback(first);
    };
    // at() needs an existing entry, so both callers check the map first. The callback holds
    // container by reference, so the Type has to outlive the request.
    Services::Asset()->GetBundleAsync(themeConfig->FeatureDataMap.at(std::string(container.Name())), {this, onLoaded});
}

void ThemeService::Describe(TypeDescription<ThemeService> type) { type.Interface<IThemeService>(); }
using ThemeServiceInstaller = Norvex::AbstractServiceInstaller<IThemeService, ThemeService>;
DESCRIBED_TYPE(ThemeService, "Tarrowby.ThemeService")
DESCRIBED_TYPE(ThemeServiceInstaller, "Tarrowby.ThemeServiceInstaller")

}
