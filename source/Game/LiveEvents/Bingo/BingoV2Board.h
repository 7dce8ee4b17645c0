#pragma once

#include "Game/LiveEvents/Bingo/BingoV2Card.h"

#include "Engine/Haptics/VibrationService.h"
#include "Engine/Sound/SoundDefinition.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// One space of the truffle box: a cup with a number, a truffle once the number is marked, and a golden truffle in a
// full line.
class BingoV2BingoBoardSpace final : public Component {
public:
    void Setup(const BingoV2Card::NumberData &data);
    void PlayMarkedAnimation() { spaceAnimation->Play(markedAnimationClip->Name()); }
    void SetAsAlmostBingo() { spaceAnimation->Play(almostBingoAnimationClip->Name()); }
    // Turns this space golden, as part of a full line. Does nothing if a crossing line is already turning it.
    void PlayBingoMarkedAnimation(bool alreadyMarked);
    void PlayBingoCompletedAnimation();

    Signal<BingoV2BingoBoardSpace> OnButton;
    void OnButtonClick() { OnButton.Raise(); }

    static void Describe(TypeDescription<BingoV2BingoBoardSpace> type);

private:
    Ref<Label> numberText;
    Ref<SceneObject> markedObject, markedAsBingoObject;
    Ref<Transform> bingoShineTransform;
    Ref<SceneObject> almostBingoHighlight;
    Ref<ClipPlayer> spaceAnimation;
    Ref<AnimationClip> markedAnimationClip, almostBingoAnimationClip, bingoFromUnmarkedAnimationClip,
        bingoFromMarkedAnimationClip, bingoCompleteAnimationClip;
};

// Shows the bingo card as a box of truffles. The numbers are marked by the event's model, not here.
class BingoV2BingoBoard final : public Component {
public:
    // In seconds.
    static constexpr float CASCADE_STAGGER = 0.1f;

    void Setup(const BingoV2Card &card);
    // Sets whether the player can choose a space by a tap. While he can, the board's tooltip buttons are off.
    void EnableFreeSpaceSelection(bool value);
    Signal<BingoV2BingoBoard, int32_t, int32_t> OnSelectWildSpace;
    void SelectWildSpace(int32_t row, int32_t col) { OnSelectWildSpace.Raise(row, col); }

    void UpdateAlmostBingoHighlights(const BingoV2Card &card);
    // Shows that this number was marked. A full line lights up, beginning at the number's space.
    void MarkSpace(const BingoV2Card &card, int32_t number, BingoV2Card::MarkResult result, bool shake);
    // Allows MarkSpace to shake the board once more.
    void ResetShakeFlag() { allowShake = true; }

    // Null for a space outside the card.
    BingoV2BingoBoardSpace *TryGetSpace(int32_t row, int32_t col) const;
    BingoV2BingoBoardSpace *GetSpace(int32_t row, int32_t col) const {
        return spaces[size_t(row * BingoV2Card::DIMENSION + col)].Get();
    }
    void Stop() { StopAllRoutines(); }

    Button *BoardTooltipButton() const { return boardTooltipButton.Get(); }
    Button *ScoreTooltipButton() const { return scoreTooltipButton.Get(); }

    static void Describe(TypeDescription<BingoV2BingoBoard> type);

protected:
    void OnCreated() override;

private:
    using Waves = std::vector<std::vector<int32_t>>;

    void DoBingoCascade(BingoV2BingoBoardSpace &startingSpace, const BingoV2Card::NumberData &data);
    Routine LightLine(int32_t row, int32_t col, BingoV2Card::Line line);
    void DoBlackoutCascade(BingoV2BingoBoardSpace &startingSpace, const BingoV2Card::NumberData &data);
    // The indices of all spaces in waves: this space, its neighbours, their neighbours, and so on.
    static Waves GetBlackoutCascadeOrder(int32_t row, int32_t col);
    Routine LightAll(Waves waves);

    // Row by row.
    std::vector<Ref<BingoV2BingoBoardSpace>> spaces;
    Ref<ClipPlayer> boardAnimation;
    Ref<AnimationClip> shakeAnimationClip;
    Ref<CanvasGroup> spaceButtonCanvasGroup;
    Ref<Norvex::SoundDefinition> bingoSFX, blackoutBingoSFX;
    Ref<Norvex::VibrationDefinition> boardShakeVibrationDefinition;
    Ref<Button> boardTooltipButton, scoreTooltipButton;

    bool allowShake = true;
};

}
