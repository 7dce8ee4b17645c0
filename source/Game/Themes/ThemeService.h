#pragma once

#include "Game/Configuration/ThemeSetConfig.h"
#include "Game/Themes/IThemeService.h"

#include "Foundation/Time.h"

namespace Tarrowby {

class ThemeStateData;

// Chooses the theme that began last, and downloads its bundles. Once that theme has ended, the usual look is back, even
// if an earlier theme would still run.
class ThemeService final : public Target, public IThemeService {
public:
    static constexpr int32_t DEFAULT_THEME_START = 1541401200;
    static constexpr std::string_view DEFAULT_THEME_NAME = "default";
    // The end of a theme that has none.
    static constexpr int64_t NoEnd = std::numeric_limits<int32_t>::max();

    ThemeService();

    bool IsThemeActive() const override { return themeConfig && themeEnd > themeConfig->StartTime; }
    bool IsThemeDataReady() const override;
    bool ThemeDataMappingExists(const std::string &key) const override;
    void UpdateTheme() override;

    int32_t ThemeStartTime() const override;
    int32_t ThemeEndTime() const override { return int32_t(themeEnd); }
    std::string ThemeName() const override;
    const std::map<std::string, bool> &CurrentThemeBundleStatus() const override { return currentThemeBundleStatus; }

    static void Describe(TypeDescription<ThemeService> type);

protected:
    void LoadContainer(const Type &type, const ContainerCallback &callback, Priority priority) override;

private:
    void OnSecondTick();
    void OnTimeKnown(TimeSpan);
    void OnConfigChange();
    // Returns the theme for the current time, and sets themeEnd.
    std::optional<ThemeConfig> Choose();
    // Returns the theme that was chosen last time. Used until the servers have told the time, since only then may a
    // theme end or begin.
    std::optional<ThemeConfig> Keep();
    void StoreName();

    void DownloadBundlesForTheme();
    void OnBundleDownloaded(const std::string &bundle);
    void PreloadThemeData();
    void DownloadRemainingThemeBundles() const;
    void LoadFirstAsset(const Type &container, const ContainerCallback &callback);

    ThemeStateData *const themeStateData;
    // Nullopt while the game has its usual look.
    std::optional<ThemeConfig> themeConfig;
    // When the theme ends, or the next one begins.
    int64_t themeEnd = NoEnd;
    // Counts the choices, so that late answers for an earlier one are ignored.
    uint32_t choice = 0;
    bool themeDataChanged = false;
    bool themeSeenFirstTime = false;
    size_t downloadedBundleCount = 0;
    std::map<std::string, bool> currentThemeBundleStatus;
    std::map<const Type *, Ref<DataAsset>> themeDataContainers;
};

}
