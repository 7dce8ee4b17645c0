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

// A row of a competition's ranking. It begins with the player's old score and place, counts the score up, and moves to
// each place that the ranking gives it.
class PVPLeaderboardItem final : public RectComponent {
public:
    // The observer may be null. If goal is null, the row keeps its template's picture.
    void Initialize(const IBasicPVPModel::ItemData &row, Sprite *goal, bool disableItemGoalAnim,
                    IPVPLeaderboardItemAnimObserver *observer);
    void AssignGoalSprite(Sprite *sprite) const;

    bool IsLocalPlayer() const { return itemData.curData.isLocalPlayer; }
    // Whether the player has enough points for a prize.
    bool IsEligible() const { return itemData.curData.progress >= itemData.curData.rewardEligibleAmount; }
    // The place that the row shows now. Like the final place below, it counts from 0.
    int32_t CurrentPosition() const { return currentPosition; }
    int32_t TargetPosition() const { return itemData.curData.position; }
    void SetStanding(int32_t position, int32_t rank);
    int32_t CurrentRank() const { return currentRank; }
    void ForceToCurrentData() { SetStanding(itemData.curData.position, itemData.curData.rank); }

    // Counts the score up, if "animate" is set and the score has grown, and calls back when that is done.
    void ProcessProgressAnimation(bool animate, Action onComplete);
    // Jumps to the final score.
    void CancelAnimations();
    // Both functions are for events that designers connect. ToggleHelpBubble shows or hides how many points a prize
    // takes.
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
    // Marks simulated players, for developers only.
    Ref<SceneObject> botText;
    Ref<PVPProgressUpdater> progressUpdater;
    Ref<Image> rankImage;
    // The picture of what is collected. goalImageAnim moves while the score counts up.
    Ref<Image> goalImage;
    Ref<Image> goalImageAnim;
    Ref<Image> prizeImage;
    // Always hidden.
    Ref<Image> happyHourImage;
    Ref<Image> backgroundImage;
    Ref<Image> progressBackgroundImage;
    Ref<Image> frameImage;
    // The images for the ranks, beginning with the first rank.
    std::vector<Ref<Sprite>> rankImages;
    std::vector<Ref<Sprite>> frameImages;
    // By prize, beginning with the first. One more picture is for places that earn no prize.
    std::vector<Ref<Sprite>> prizeImages;
    Ref<Sprite> localPlayerBackground;
    Ref<Sprite> otherPlayerBackground;
    Color localPlayerProgressBGColor = Color::White;
    Color otherPlayerProgressBGColor = Color::White;
    // The first clip plays while the score counts up, the second one when that is done.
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
