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

// The parts of a PegfallPopup that show the board, and follow the popup's signals.
namespace Tarrowby {

class LocalConstraint;
class PegfallDisk;
class PegfallEventQuestModel;
class PegfallPopup;
class PegfallTaskQuestModel;

// Owns the simulated board, and makes the pictures of the disk follow the simulated disk.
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
    // The disk's picture in each layout. Both layouts may share one.
    Ref<LocalConstraint> portraitDisk;
    Ref<LocalConstraint> landscapeDisk;
    // The least time between two audible knocks of the disk, in seconds.
    float ticDelay = 0.5f;
    Ref<Norvex::PlaySoundAnimationEvent> audioControl;
    Ref<Norvex::SoundDefinition> boardHitNoise;
    Ref<Norvex::SoundDefinition> goalHitNoise;

    Ref<Pegfall::BoardSimulator> pegfallBoard;
    Ref<PegfallDisk> pegfallDisk;
    bool dropComplete = false;
    float nextTicSoundTime = 0;
};

// Draws the pegs where the board's template has them. The pictures have to be one unit wide.
class PegfallPegs final : public Component {
public:
    static void Describe(TypeDescription<PegfallPegs> type);

protected:
    void OnCreated() override;

private:
    Ref<Pegfall::BoardSimulator> board;
    // The pegs take these pictures in turn.
    std::vector<Ref<SceneObject>> pictures;
};

// The prizes below the board, and the effects where the chip lands. The prizes are listed from the edge to the middle,
// and are the same in the other half.
class PegfallViewControl final : public QuestComponent {
public:
    void Setup(IBaseQuestModel *const &data) override;
    void Bind() override;
    void Unbind() override;

    // Called by clips. RewardGlow makes the prize glow that was hit, and RatchetTicketCount adds the won tickets to the
    // counter.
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
    // The slot that was hit last.
    int32_t cachedUIRewardIndex = -1;
    int32_t cachedTicketStartAmount = 0;
    int32_t cachedTicketGoalAmount = 0;
};

// Shows how many tickets the player has.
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
