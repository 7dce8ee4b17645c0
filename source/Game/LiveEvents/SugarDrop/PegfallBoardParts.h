#pragma once

#include "Game/EventKit/Popups/QuestComponentBinder.h"
#include "Game/LiveEvents/SugarDrop/BoardSimulator.h"

#include "Engine/Rewards/RewardModel.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace Norvex {
class PlaySoundAnimationEvent;
class SoundDefinition;
}

// What turns the notices of a PegfallPopup into a board on the screen.
namespace Tarrowby {

class LocalConstraint;
class PegfallDisk;
class PegfallEventQuestModel;
class PegfallPopup;
class PegfallTaskQuestModel;

// Owns the board, and has the pictures of the chip follow the disk on it.
class PegfallBoardControl final : public QuestBindableComponent {
public:
    void Setup(IBaseQuestModel *const &data) override;
    void Bind() override;
    void Unbind() override;

    Pegfall::BoardSimulator *PegfallBoard() const { return pegfallBoard.Get(); }

    static void Describe(TypeDescription<PegfallBoardControl> type);

protected:
    void OnDestroyed() override;

private:
    void PrepareForDrop();
    void DropChip(int32_t prizeIndex);
    void OnGameOver(int32_t slot);
    void OnDiskCollision(const Contact2D &);
    void OnDiskTrigger(Collider2D &);

    Ref<PegfallPopup> pegfallPopup;
    Ref<Pegfall::BoardSimulator> pegfallBoardTemplate;
    // Of the two layouts, which may share one.
    Ref<LocalConstraint> portraitDisk;
    Ref<LocalConstraint> landscapeDisk;
    // At least so many seconds lie between two knocks that are heard.
    float ticDelay = 0.5f;
    Ref<Norvex::PlaySoundAnimationEvent> audioControl;
    Ref<Norvex::SoundDefinition> boardHitNoise;
    Ref<Norvex::SoundDefinition> goalHitNoise;

    Ref<Pegfall::BoardSimulator> pegfallBoard;
    Ref<PegfallDisk> pegfallDisk;
    bool dropComplete = false;
    float nextTicSoundTime = 0;
};

// Draws the pegs of a board, so that its template alone says where they are. A picture is made one unit wide.
class PegfallPegs final : public Component {
public:
    static void Describe(TypeDescription<PegfallPegs> type);

protected:
    void OnCreated() override;

private:
    Ref<Pegfall::BoardSimulator> board;
    // They take turns.
    std::vector<Ref<SceneObject>> pictures;
};

// The prizes below the board, and what happens where the chip has landed. The prizes stand from the edge to the middle,
// and once more in the other half.
class PegfallViewControl final : public QuestComponent {
public:
    void Setup(IBaseQuestModel *const &data) override;
    void Bind() override;
    void Unbind() override;

    // For clips: the prize that was hit glows; the counter of tickets takes up what was won; the chip is seen or not.
    void RewardGlow();
    void RatchetTicketCount();
    void SetPegfallChipEnabled(bool isEnabled);

    static void Describe(TypeDescription<PegfallViewControl> type);

private:
    struct RewardView {
        Ref<ClipPlayer> Animation;
        Ref<Hostside::Image> Image;
        Ref<Label> Text;
        LatestSprite icon;

        static void Describe(TypeDescription<RewardView> type);
    };

    void SetRewardView(RewardView &view, const Norvex::RewardModel &prize);
    void SetMainContinueButtonEnabled(bool isEnabled);
    void SetPlayGameButtonEnabled(bool isEnabled);
    void HideTicketsAndGlow();
    void PrepareForDrop();
    void SetTicketLocation(int32_t slot, const Norvex::RewardModel &prize);
    void ClosePopup();

    Ref<Button> continueButton;
    Ref<SceneObject> playGameButton;
    Ref<PegfallPopup> pegfallPopup;
    std::vector<RewardView> rewardViews;
    Ref<Transform> ticketRoot;
    Ref<Transform> glowRoot;
    Ref<SceneObject> pegfallChip;
    Ref<AnimationClip> imageGlow;
    Ref<Label> ticketCount;

    Ref<PegfallEventQuestModel> pegfallQuest;
    Ref<PegfallTaskQuestModel> pegfallTask;
    // Of the last hit.
    int32_t cachedUIRewardIndex = -1;
    int32_t cachedTicketStartAmount = 0;
    int32_t cachedTicketGoalAmount = 0;
};

// How many tickets the player has, as text.
class PegfallInfoControl final : public QuestComponent {
public:
    void Setup(IBaseQuestModel *const &data) override;
    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<PegfallInfoControl> type);

private:
    void ShowTickets();
    void SetTicketLocation(int32_t slot, const Norvex::RewardModel &prize);

    Ref<PegfallPopup> pegfallPopup;
    Ref<Label> ticketText;

    Ref<PegfallEventQuestModel> pegfallQuest;
};

}
