#pragma once

#include "Game/UI/PopupConfigs.h"

// The configurations of popups that need nothing but their type. Here are those that several features open, and those
// whose feature is still to come. Those of live events lie with their events (EventKit/Popups/EventPopupConfig.h).
namespace Tarrowby {

#define PLAIN_POPUPS(POPUP)                                                                                            \
    /* The best players of an island */                                                                                \
    POPUP(ChefOfTheIslandFTUEPopupConfig, CHEF_OF_THE_ISLAND_FTUE)                                                     \
    POPUP(ChefOfTheIslandScoresPopupConfig, CHEF_OF_THE_ISLAND_SCORES)                                                 \
    POPUP(ChefOfTheIslandTopScorePopupConfig, CHEF_OF_THE_ISLAND_TOP_SCORE)                                            \
    POPUP(PassedAFriendPopupConfig, PASSED_A_FRIEND)                                                                   \
    /* Around levels */                                                                                                \
    POPUP(BuddyBeesFullPopupConfig, BUDDY_BEES_ARE_FULL)                                                               \
    POPUP(PostLevelAdsPopupConfig, POST_LEVEL_VIDEO_ADS_REWARD)                                                        \
    POPUP(PreLevePopupConfig, PRE_LEVEL)                                                                               \
    POPUP(RainbowRunOutroPopupConfig, RAINBOW_RUN_OUTRO)                                                               \
    POPUP(StarBiscaneFTUEPopupConfig, STAR_BISCANE_FTUE)                                                               \
    /* Every day */                                                                                                    \
    POPUP(DailyDoublePurchasePopupConfig, DAILY_DOUBLE_PURCHASE_POPUP)                                                 \
    POPUP(DailyRewardPopupConfig, DAILY_REWARDS_POPUP)                                                                 \
    POPUP(DailySpinnerV2PopupConfig, DAILY_SPINNER_V2_POPUP)                                                           \
    /* Boxes and pets */                                                                                               \
    POPUP(FomoBoxInfoPopupConfig, FOMO_BOX_INFO_POPUP)                                                                 \
    POPUP(FomoBoxMainPopupConfig, FOMO_BOX_MAIN_POPUP)                                                                 \
    POPUP(FomoBoxStartPopupConfig, FOMO_BOX_START_POPUP)                                                               \
    POPUP(PetBundlePopupConfig, PET_BUNDLE_POPUP)                                                                      \
    POPUP(PetCostumeSalePopupConfig, PET_COSTUME_SALE_POPUP)

#define POPUP(Name, id) using Name = PlainPopupConfig<CanvasViewType::id>;
PLAIN_POPUPS(POPUP)
#undef POPUP

// The configuration of the daily spinner's first popup, which opens by itself.
struct DailySpinnerV2FTUEPopupConfig : PlainPopupConfig<CanvasViewType::DAILY_SPINNER_V2_FTUE> {
    DailySpinnerV2FTUEPopupConfig() { usePooling = false; }
    static void Describe(TypeDescription<DailySpinnerV2FTUEPopupConfig> type);
};

// An offer that opens over the out-of-moves popup.
struct DesperateBuyOfferPopup_V2Config : PlainPopupConfig<CanvasViewType::DESP_BUY_OFFER_V2> {
    explicit DesperateBuyOfferPopup_V2Config(Norvex::CanvasView *canvas = nullptr) : DesperateBuyCanvas(canvas) {}
    static void Describe(TypeDescription<DesperateBuyOfferPopup_V2Config> type);

    Ref<Norvex::CanvasView> DesperateBuyCanvas;
};

}
