#pragma once

#include "Game/Configuration/Economy/FomoBox.h"
#include "Game/Flow/RequestPlayLevelPopupComponent.h"
#include "Game/FomoBox/FomoBoxPopupConfigs.h"
#include "Game/Rewards/RewardHolderView.h"
#include "Game/UI/BasePopup.h"

#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Tells the player that there are timer boxes now.
class FomoBoxStartPopup final : public BasePopup<FomoBoxStartPopupConfig> {
public:
    void Close() override;
    // Leads to the next level.
    void OnPlayButtonClicked();

    static void Describe(TypeDescription<FomoBoxStartPopup> type);

protected:
    bool Setup() override;

private:
    Ref<SceneObject> vfxParticles;
    Ref<RequestPlayLevelPopupComponent> playLevelPopupComponent;
};

// Explains how boxes work. All texts are in its template.
class FomoBoxInfoPopup final : public BasePopup<FomoBoxInfoPopupConfig> {
public:
    static void Describe(TypeDescription<FomoBoxInfoPopup> type);
};

// A reward, and how likely it is.
class FomoBoxOddsDisclosureProbability final : public Component {
public:
    void SetReward(const Norvex::RewardModel &reward) const { rewardView->UpdateViewData(&reward, true); }
    // Shows two decimals at most.
    void SetPercentage(double percentage) const;

    static void Describe(TypeDescription<FomoBoxOddsDisclosureProbability> type);

private:
    Ref<RewardHolderView> rewardView;
    Ref<Label> probabilityText;
};

class FomoBoxOddsDisclosureProbabilityRow final : public Component {
public:
    // A null reward leaves its half empty.
    void SetupWithData(const Norvex::RewardModel *leftReward, double leftPercent,
                       const Norvex::RewardModel *rightReward, double rightPercent) const;

    static void Describe(TypeDescription<FomoBoxOddsDisclosureProbabilityRow> type);

private:
    Ref<FomoBoxOddsDisclosureProbability> leftProbability;
    Ref<FomoBoxOddsDisclosureProbability> rightProbability;
};

// Shows what may be in a box, with the chance of each reward. The rows are kept, and filled anew each time the popup
// opens.
class FomoBoxOddsDisclosurePopup final : public BasePopup<FomoBoxOddsDisclosurePopupConfig> {
public:
    using Rows = std::vector<Ref<FomoBoxOddsDisclosureProbabilityRow>>;

    void SetupProbabilitiesFromPayoutTable(Transform &container, Rows &rows, const FomoBox::Table &payoutTable) const;

    static void Describe(TypeDescription<FomoBoxOddsDisclosurePopup> type);

protected:
    void OnCreated() override;
    bool Setup() override;

private:
    using Section = std::vector<Ref<SceneObject>>;

    Ref<Transform> boosterContainer;
    Ref<Transform> timedBoosterContainer;
    Ref<FomoBoxOddsDisclosureProbabilityRow> rowTemplate;
    // May be null, as a touch screen needs no scroll bar.
    Ref<SceneObject> scrollBarContainer;
    Section coinSectionObjects;
    Section boosterSectionObjects;
    Section timedBoosterSectionObjects;

    Rows boosterRows;
    Rows timedBoosterRows;
};

}
