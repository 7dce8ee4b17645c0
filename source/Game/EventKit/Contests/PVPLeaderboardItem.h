#pragma once

#include "Game/EventKit/Pvp/IBasicPVPModel.h"
#include "Game/EventKit/Pvp/PVPComponents.h"

#include "Engine/UI/Text/TextWidgets.h"

namespace Hostside {
class ClipPlayer;
class ParticleSystem;
}

namespace Tarrowby {

class IPlayerWidget;

// A row of a competition's ranking. It begins as the player has stood before, counts up what he has won, and takes each
// place that the ranking gives it on the way to its own.
class PVPLeaderboardItem final : public RectComponent {
public:
    // Who follows the player's own row may be none. Without a goal the row keeps its template's picture.
    void Initialize(const IBasicPVPModel::ItemData &row, Sprite *goal, bool disableItemGoalAnim,
                    IPVPLeaderboardItemAnimObserver *observer);
    void AssignGoalSprite(Sprite *sprite) const;

    bool IsLocalPlayer() const { return itemData.curData.isLocalPlayer; }
    // He has enough points for a prize.
    bool IsEligible() const { return itemData.curData.progress >= itemData.curData.rewardEligibleAmount; }
    // From 0: the place that it shows now, and the one that it has.
    int32_t CurrentPosition() const { return currentPosition; }
    int32_t TargetPosition() const { return itemData.curData.position; }
    void SetStanding(int32_t position, int32_t rank);
    int32_t CurrentRank() const { return currentRank; }
    void ForceToCurrentData() { SetStanding(itemData.curData.position, itemData.curData.rank); }

    // Calls back once the score is counted; at once where there is nothing to count.
    void ProcessProgressAnimation(bool animate, Action onComplete);
    // To the final score.
    void CancelAnimations();
    // Designers may wire these to controls of the row; the second one tells what he still needs for a prize.
    void PlayRankUpParticles() const;
    void ToggleHelpBubble();

    static void Describe(TypeDescription<PVPLeaderboardItem> type);

private:
    void ShowPlayer() const;
    void ShowEligibility() const;
    void SetupRankElements() const;
    Routine CountUp(Action onComplete);

    Ref<IPlayerWidget> playerIcon;
    Ref<IPlayerWidget> playerName;
    Ref<Label> rankText;
    // Only developers see which players are not there.
    Ref<SceneObject> botText;
    Ref<PVPProgressUpdater> progressUpdater;
    Ref<Image> rankImage;
    // The second one moves while the score counts up.
    Ref<Image> goalImage;
    Ref<Image> goalImageAnim;
    Ref<Image> prizeImage;
    // Always hidden.
    Ref<Image> happyHourImage;
    Ref<Image> backgroundImage;
    Ref<Image> progressBackgroundImage;
    Ref<Image> frameImage;
    // By the places from the first one on.
    std::vector<Ref<Sprite>> rankImages;
    std::vector<Ref<Sprite>> frameImages;
    // By the prizes from the first one on. One more is for places that earn none.
    std::vector<Ref<Sprite>> prizeImages;
    Ref<Sprite> localPlayerBackground;
    Ref<Sprite> otherPlayerBackground;
    Color localPlayerProgressBGColor = Color::White;
    Color otherPlayerProgressBGColor = Color::White;
    // While the score counts up, and when it is there.
    Ref<ClipPlayer> goalCollectionAnim;
    Ref<ClipPlayer> goalCollectionEndAnim;
    Ref<ParticleSystem> collectionParticles;
    Ref<ParticleSystem> rankUpParticles;
    Ref<SceneObject> eligibilityHelpButton;
    Ref<SceneObject> eligibilityHelpBubble;
    Ref<Label> eligibilityHelpText;
    std::string eligibilityHelpString;
    Color notElibiblePrizeTint = Color::White;

    IBasicPVPModel::ItemData itemData;
    bool disableItemGoalAnim = false;
    int32_t currentRank = 0;
    int32_t currentPosition = 0;
    std::shared_ptr<Norvex::TweenedValueModel> progressModel;
    Ref<IPVPLeaderboardItemAnimObserver> animObserver;
    Routine counting;
};

}
