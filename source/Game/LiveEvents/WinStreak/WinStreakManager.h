#pragma once

#include "Game/LiveEvents/WinStreak/IWinStreakManager.h"
#include "Game/LiveEvents/WinStreak/WinStreakPopupConfigs.h"

#include "Engine/Services/Launch/AssetInstaller.h"
#include "Foundation/Asset.h"

#include <map>

namespace Tarrowby {

// Stands for all running streaks together. If there are several, the one with the highest tier counts.
class WinStreakManager final : public IWinStreakManager {
public:
    // The look of one kind of streak.
    struct WinStreakUIData {
        std::string streakType;
        Ref<DataAsset> infoPopupConfig;
        // One for each tier from the first on; the last one is also used for all higher tiers.
        std::vector<WeakReference> tierSprites;
        std::string welcomeScreenEventBackgroundSpriteKey;

        static void Describe(TypeDescription<WinStreakUIData> type);
    };
    struct Config {
        std::vector<WinStreakUIData> winStreakUIData;
        static void Describe(TypeDescription<Config> type);
    };

    explicit WinStreakManager(const Config &config) : config(config) {}

    bool CanApplyOnLevel() const override;
    int32_t GetCurrentTier() const override;
    std::vector<std::string> GetCurrentTierBoosters() const override;
    std::shared_ptr<Norvex::Future<Ref<Hostside::Sprite>>> GetCurrentTierSprite() override;
    std::vector<IWinStreakEventModel *> GetActiveWinStreaks() const override;

    static void Describe(TypeDescription<WinStreakManager> type);

private:
    IWinStreakEventModel *Leading() const;

    const Config config;
    std::map<std::string, std::shared_ptr<Norvex::Future<Ref<Hostside::Sprite>>>> sprites;
};

class WinStreakManagerInstaller final : public Norvex::AbstractServiceInstaller<IWinStreakManager, WinStreakManager> {
public:
    static void Describe(TypeDescription<WinStreakManagerInstaller> type);

protected:
    void SetConfigurationObject() override;

private:
    WinStreakManager::Config config;
};

}
