/*
 * A debug page that shows reward popups with sample rewards. The controls write straight into the
 * widget's fields, and nothing is shown until one of the two buttons is pressed. Both buttons end
 * in Show, which passes a configuration and the first few sample rewards to ShowPopup. Only the
 * major popup also gets a RewardSetData made from the switches and the chosen effect level.
 */
#include "Game/Rewards/MajorRewardFlowPopupConfig.h"
#include "Game/Rewards/RewardPreviewTool.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

namespace Tarrowby {

using Norvex::RewardModel;
using Norvex::RewardSetData;
using Norvex::UnifiedRewardPopupConfig;

class MajorRewardFlowWidget final : public RewardPreviewTool {
public:
    MajorRewardFlowWidget() : RewardPreviewTool("MajorRewardFlowDebug") {}
    void BindOrGenerateUI(DebugForm &page) override;
    static void Describe(TypeDescription<MajorRewardFlowWidget> type) {
        type.Base<AbstractDebugMenuWidget>().Mark(DebugMenuWidgetAttribute{"Default"});
    }

private:
    void ShowMajorRewardPopup();
    // The number is limited here and not when it is typed, so the field may hold any value. With
    // the 25 sample rewards, 40 shows all 25 and -3 shows none.
    void Show(const std::shared_ptr<UnifiedRewardPopupConfig> &config) {
        ShowPopup(config, std::span(rewards).first(size_t(std::clamp(numRewardCategories, 0, int(rewards.size())))));
    }

    // These values stay when the tool is closed.
    int32_t numRewardCategories = 4;
    bool displaySubtitle = false;
    bool alwaysUseContainer = false;
    RewardSetData::VFXLevel vfxOverride = RewardSetData::VFXLevel::None;

    // The order matters, as a popup gets the rewards from the front: a number of 4 gives Coins,
    // UnlimitedLives, BombBreakerBooster and SpoonBooster. Add new samples at the end to keep what
    // small numbers show.
    const std::vector<RewardModel> rewards{{"Coins", 10},
                                           {"UnlimitedLives", 180},
                                           {"BombBreakerBooster", 1},
                                           {"SpoonBooster", 2},
                                           {"RollingPinBooster", 3},
                                           {"OvenMittBooster", 4},
                                           {"PastryBagBooster", 5},
                                           {"RainbowCakeBooster", 3},
                                           {"PlusFiveMovesBooster", 4},
                                           {"UnlimitedRow", 120},
                                           {"UnlimitedColumn", 120},
                                           {"UnlimitedCross", 120},
                                           {"UnlimitedRainbow", 120},
                                           {"UnlimitedBomb", 120},
                                           {"UnlimitedBees", 120},
                                           {"UnlimitedPlus5Moves", 120},
                                           {"UnlimitedPlus2Moves", 120},
                                           {"RowBreakerBooster", 1},
                                           {"ColumnBreakerBooster", 1},
                                           {"PlusOneMoveBooster", 1},
                                           {"PlusTwoMovesBooster", 2},
                                           {"PlusThreeMovesBooster", 3},
                                           {"PlusFourMovesBooster", 4},
                                           {"PlusTenMovesBooster", 10},
                                           {"PastryClassBonusTicket", 10}};
};
DESCRIBED_TYPE(MajorRewardFlowWidget, "Tarrowby.MajorRewardFlowWidget")

void MajorRewardFlowWidget::BindOrGenerateUI(DebugForm &page) {
    page.Title("Major Reward Flow");
    // Each key counts, so a number that is only half typed is stored as well. Typing 12 stores 1
    // on the way.
    page.Number(
        "Num Reward Categories", [this] { return numRewardCategories; },
        [this](int32_t number) { numRewardCategories = number; }, {.counts = EditCounts::AtEveryKey});
    page.Switch(
        "Always Use Container", [this] { return alwaysUseContainer; },
        [this](bool does) { alwaysUseContainer = does; });
    page.Switch("Display Subtitle", [this] { return displaySubtitle; }, [this](bool does) { displaySubtitle = does; });
    // The position in this list is cast to VFXLevel and back, so the names must stand in the order
    // of the enum's values. VFXLevel::Custom isn't offered.
    page.Choice(
        "Vfx Override", std::vector<std::string>{"None", "Tiny", "Small", "Medium", "Large", "Sale"},
        [this] { return int(vfxOverride); }, [this](int level) { vfxOverride = RewardSetData::VFXLevel(level); });
    page.Button("Show Major Reward Flow Popup", [this] { ShowMajorRewardPopup(); });
    // This configuration gets no RewardSetData, so the two switches and the effect level don't
    // change the old popup.
    page.Button("Show Old Unified Reward Flow Popup", [this] { Show(std::make_shared<UnifiedRewardPopupConfig>()); });
}

void MajorRewardFlowWidget::ShowMajorRewardPopup() {
    // Made anew at each press. Changing a control later therefore doesn't alter the data of a
    // popup that has already been shown.
    const auto data = std::make_shared<RewardSetData>();
    data->alwaysUseContainer = alwaysUseContainer;
    data->vfxOverride = vfxOverride;
    // When the switch is off, the key keeps the default of RewardSetData.
    if (displaySubtitle)
        data->rewardsScreenSubtitleTextKey = "congratulations";
    const auto config = std::make_shared<MajorRewardFlowPopupConfig>();
    config->SetRewardSetData(data);
    Show(config);
}

}
