#pragma once

#include "Game/UI/PopupConfigs.h"

// What popups are opened with that need nothing but their type, as far as several places open them or their feature is
// still to come. Those of live events have a table of their own (LiveEvents/Popups/EventPopupConfigs.h).
namespace Tarrowby {

// A line POPUP(StarBiscaneFTUE, STAR_BISCANE_FTUE) makes the class StarBiscaneFTUEPopupConfig.
#define PLAIN_POPUPS(POPUP)                                                                                            \
    /* The best players of an island */                                                                                \
    POPUP(ChefOfTheIslandFTUE, CHEF_OF_THE_ISLAND_FTUE)                                                                \
    POPUP(ChefOfTheIslandScores, CHEF_OF_THE_ISLAND_SCORES)                                                            \
    POPUP(ChefOfTheIslandTopScore, CHEF_OF_THE_ISLAND_TOP_SCORE)                                                       \
    POPUP(PassedAFriend, PASSED_A_FRIEND)                                                                              \
    /* Around levels */                                                                                                \
    POPUP(BuddyBeesFull, BUDDY_BEES_ARE_FULL)                                                                          \
    POPUP(PostLevelAds, POST_LEVEL_VIDEO_ADS_REWARD)                                                                   \
    POPUP(PreLeve, PRE_LEVEL)                                                                                          \
    POPUP(RainbowRunOutro, RAINBOW_RUN_OUTRO)                                                                          \
    POPUP(StarBiscaneFTUE, STAR_BISCANE_FTUE)                                                                          \
    POPUP(UnlimitedBoosters, UNLIMITED_BOOSTERS)                                                                       \
    /* Every day */                                                                                                    \
    POPUP(DailyDoublePurchase, DAILY_DOUBLE_PURCHASE_POPUP)                                                            \
    POPUP(DailyReward, DAILY_REWARDS_POPUP)                                                                            \
    POPUP(DailySpinnerV2, DAILY_SPINNER_V2_POPUP)                                                                      \
    /* Boxes and pets */                                                                                               \
    POPUP(FomoBoxInfo, FOMO_BOX_INFO_POPUP)                                                                            \
    POPUP(FomoBoxMain, FOMO_BOX_MAIN_POPUP)                                                                            \
    POPUP(FomoBoxStart, FOMO_BOX_START_POPUP)                                                                          \
    POPUP(PetBundle, PET_BUNDLE_POPUP)                                                                                 \
    POPUP(PetCostumeSale, PET_COSTUME_SALE_POPUP)

#define POPUP(Name, id) using Name##PopupConfig = PlainPopupConfig<CanvasViewType::id>;
PLAIN_POPUPS(POPUP)
#undef POPUP

// The first time, by itself.
struct DailySpinnerV2FTUEPopupConfig : PlainPopupConfig<CanvasViewType::DAILY_SPINNER_V2_FTUE> {
    DailySpinnerV2FTUEPopupConfig() { usePooling = false; }
    static void Describe(TypeDescription<DailySpinnerV2FTUEPopupConfig> type);
};

// An offer over the card that asks a player without moves to go on.
struct DesperateBuyOfferPopup_V2Config : PlainPopupConfig<CanvasViewType::DESP_BUY_OFFER_V2> {
    explicit DesperateBuyOfferPopup_V2Config(Norvex::CanvasView *canvas = nullptr) : DesperateBuyCanvas(canvas) {}
    static void Describe(TypeDescription<DesperateBuyOfferPopup_V2Config> type);

    Ref<Norvex::CanvasView> DesperateBuyCanvas;
};

}
