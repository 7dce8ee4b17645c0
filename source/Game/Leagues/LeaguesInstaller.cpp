/*
 * Registers the leagues' service wrapper and the three perk modifiers with the game's services,
 * each modifier under its interface, so that code which applies a perk needn't know the class
 * behind it.
 */
#include "Game/Leagues/LeagueFeatureModifiers.h"
#include "Game/Leagues/LeaguesServiceWrapper.h"

#include "Engine/Services/Launch/AssetInstaller.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Binds the player's league and its perks.
class LeaguesInstaller final : public Norvex::AssetInstaller {
public:
    void InstallBindings() override {
        Services().Bind<LeaguesServiceWrapper>().NonLazy();
        // One shared instance of each modifier is enough, as they have no fields.
        Services().BindInstance<ILeagueTierHeartsFeatureModifier>(std::make_shared<LeagueTierHeartsFeatureModifier>());
        Services().BindInstance<ILeagueTierMaxHeartsFeatureModifier>(
            std::make_shared<LeagueTierMaxHeartsFeatureModifier>());
        Services().BindInstance<ILeagueTimedRewardFeatureModifier>(
            std::make_shared<LeagueTimedRewardFeatureModifier>());
    }

    static void Describe(TypeDescription<LeaguesInstaller> type) { type.Base<AssetInstaller>(); }
};
DESCRIBED_TYPE(LeaguesInstaller, "Tarrowby.LeaguesInstaller")

}
