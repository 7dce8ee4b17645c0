/*
 * Declares the component that shows one of several tier backgrounds and dresses it in the event's
 * theme. Setup derives a tier from the model it is given, while SetupAsTier takes the index
 * directly and needs no model. Tier indices count from 0 in the order of tierBackGrounds.
 */
#pragma once

#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbSharedAssets.h"
#include "Game/Themes/ThemedImage.h"

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/UI/Binding/ComponentBinder.h"

namespace Tarrowby {

class BiscaneClimbComponentDriver;
class BiscaneClimbThemeData;

// A background for each tier, with its colour. The last one, for the champions' climb, has no seasonal theme.
class BiscaneClimbBackgroundSet final : public Norvex::BindableModelComponent<Norvex::IEventModel *> {
public:
    // Shows the current tier's background, or else that of the last won tier.
    void Setup(Norvex::IEventModel *const &eventModel) override;
    void SetupAsTier(int32_t tierIndex);
    // With four backgrounds this is 3; with none it is -1, which matches no background.
    int32_t GetChampTierIndex() const { return int32_t(tierBackGrounds.size()) - 1; }
    // Setup does all the work, so binding follows nothing, and changes in the model show only
    // after another Setup.
    void Bind() override {}
    void Unbind() override {}

    static void Describe(TypeDescription<BiscaneClimbBackgroundSet> type);

private:
    using ThemedImages = std::vector<ThemedImage>;

    void Dress(const BiscaneClimbThemeData &theme);
    static void DressGoo(ThemedImages &images, const std::vector<Ref<Sprite>> &replacements, const Action &alsoDress);
    static void AddSeason(SceneObject *parent, ThemedImages &images, Sprite *season);

    std::vector<Ref<SceneObject>> tierBackGrounds;
    Ref<BiscaneClimbSharedAssets> biscaneClimbSharedAssets;
    std::vector<Ref<Graphic>> imageToTint;
    Ref<BiscaneClimbComponentDriver> biscaneClimbComponentDriver;
    Ref<Image> poolImage;
    Ref<Image> rockEdgeImage;
    Ref<SceneObject> tier1SeasonalThemedParentObj;
    ThemedImages tier1SeasonalThemedImagesOnBg;
    // Each entry pairs with the theme's tier 2 goo replacement at the same index.
    ThemedImages tier2GooThemedImages;
    Ref<SceneObject> tier2SeasonalThemedParentObj;
    ThemedImages tier2SeasonalThemedImagesOnBg;
    ThemedImages tier3GooThemedImages;
    Ref<SceneObject> tier3SeasonalThemedParentObj;
    ThemedImages tier3SeasonalThemedImagesOnBg;
};

}
