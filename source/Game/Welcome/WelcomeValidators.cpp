#include "Game/EventKit/EventValidators.h"
#include "Game/Themes/IThemeService.h"
#include "Game/UI/Sprites/ISpriteService.h"
#include "Game/Welcome/IWelcomeService.h"
#include "Game/Welcome/WelcomeConfig.h"
#include "Game/Welcome/WelcomeScreenEventConfig.h"

namespace Tarrowby {

using namespace Norvex;

// Valid while the welcome screen has events and the player has reached its level. With oneTimeRunOnly, the one run is
// used up even if the level is too low.
class WelcomeScreenSequencedPopupValidator final : public RunOnceValidator {
public:
    bool IsDataValid(const IContext *const &context) override {
        const auto config = FindConfig<WelcomeConfig>();
        const auto welcome = FindService<IWelcomeService>();
        // HasActiveEvents comes first, so that the validator's one run isn't used up before there are events.
        return welcome && welcome->HasActiveEvents() && RunOnceValidator::IsDataValid(context) && config &&
               PlayersUnlockedLevel() >= config->MinimumLevel;
    }

    static void Describe(TypeDescription<WelcomeScreenSequencedPopupValidator> type) { type.Base<RunOnceValidator>(); }
};
DESCRIBED_TYPE(WelcomeScreenSequencedPopupValidator, "Tarrowby.WelcomeScreenSequencedPopupValidator")

// Valid if the event has a tile, and its picture is there.
RULE_VALIDATOR(WelcomeEventValidator, EventModelRule, IEventModel &model) {
    const auto tile = model.GetComponent<WelcomeScreenEventConfig>();
    const auto sprites = FindService<ISpriteService>();
    return tile && sprites && sprites->ContainsKey(tile->eventBackgroundImageKey);
}

// Valid if the current season has this content, and it is on the device.
class WelcomeThemeValidator final : public AssetValidator {
public:
    bool IsValid() override {
        const auto themes = FindService<IThemeService>();
        return themes && themes->IsThemeActive() && themes->IsThemeDataReady() && themeDataName &&
               themes->ThemeDataMappingExists(std::string(themeDataName->Name()));
    }

    static void Describe(TypeDescription<WelcomeThemeValidator> type) {
        type.Base<AssetValidator>().Fields<&WelcomeThemeValidator::themeDataName>();
    }

private:
    const Type *themeDataName = nullptr;
};
DESCRIBED_TYPE(WelcomeThemeValidator, "Tarrowby.WelcomeThemeValidator")

template <typename Self>
using WelcomeTileRule =
    DataRule<Self, DataAssetValidator<const WelcomeFeaturedItemLayout *>, const WelcomeFeaturedItemLayout>;

RULE_VALIDATOR(WelcomeFeaturedEventValidator, WelcomeTileRule, const WelcomeFeaturedEventItemLayout &tile) {
    return std::ranges::any_of(FindEventsOfType(tile.eventModelType), [](IEventModel *model) {
        const auto featured = dynamic_cast<IFeaturedEvent *>(model);
        return model->IsActive() && featured && featured->IsFeaturedIn(FeaturedEventType::WelcomeScreen);
    });
}

// Valid if an event of the banner's class runs, whether it is featured or not.
RULE_VALIDATOR(WelcomeFeaturedActiveEventValidator, WelcomeTileRule, const WelcomeFeaturedEventItemLayout &tile) {
    return std::ranges::any_of(FindEventsOfType(tile.eventModelType), &IEventModel::IsActive);
}

class WelcomeFeaturedFeatureServiceReadyValidator final : public AssetValidator {
public:
    bool IsValid() override { return IsFeatureReady(FeatureType); }

    static void Describe(TypeDescription<WelcomeFeaturedFeatureServiceReadyValidator> type) {
        type.Base<AssetValidator>().Fields<&WelcomeFeaturedFeatureServiceReadyValidator::FeatureType>();
    }

private:
    const Type *FeatureType = nullptr;
};
DESCRIBED_TYPE(WelcomeFeaturedFeatureServiceReadyValidator, "Tarrowby.WelcomeFeaturedFeatureServiceReadyValidator")

}
