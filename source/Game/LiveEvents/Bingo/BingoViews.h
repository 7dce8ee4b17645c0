#pragma once

#include "Game/EventKit/Components/EventComponentDrivers.h"
#include "Game/UI/Sprites/ImageExtensions.h"

#include "Engine/UI/Binding/OneShotAction.h"
#include "Hostside/Canvas/PointerEvent.h"

namespace Hostside {
class AnimationClip;
class Button;
class ClipPlayer;
class Label;
}

namespace Tarrowby {

class BingoChallengePopup;
class BingoChallengeQuestModel;
class BingoChallengeSubQuestModel;

// What the popup's parts show. The counts lag behind those of the challenge while clips play. Each opening has a new
// one, by which the parts see that they have to begin anew.
struct BingoViewModel {
    explicit BingoViewModel(BingoChallengeQuestModel &model);

    Ref<BingoChallengeQuestModel> BingoModel;
    int32_t BallsPending = 0;
    int32_t BallsOnBoard = 0;
};
using BingoView = std::shared_ptr<BingoViewModel>;

class BingoComponent : public Norvex::BindableModelComponent<BingoView> {
public:
    void Setup(const BingoView &model) override { view = model; }
    void Clear() { view = nullptr; }
    void Unbind() override {}

    static void Describe(TypeDescription<BingoComponent> type);

protected:
    const BingoView &ViewModel() const { return view; }

private:
    BingoView view;
};

// One cell of the card.
class BingoBoardPieceBinder final : public BingoComponent {
public:
    void Bind() override {}
    void Unbind() override;

    // The clip's end must call OnDaubComplete.
    void MarkDaubed(bool value, bool animate, Action callback);
    void OnDaubComplete() { daubCallback.Invoke(); }
    void AnimateOnBingo();
    void Reset() { MarkDaubed(false, false, {}); }
    int32_t DisplayValue() const { return displayValue; }
    void SetDisplayValue(int32_t value);

    static void Describe(TypeDescription<BingoBoardPieceBinder> type);

private:
    Ref<Label> boardNumber;
    Ref<SceneObject> daub;
    Ref<ClipPlayer> animationComponent;
    // Both may be missing.
    Ref<AnimationClip> daubAnimation;
    Ref<AnimationClip> bingoAnimation;
    Ref<Image> background;
    Ref<Sprite> darkBackground;
    Ref<Sprite> lightBackground;
    Norvex::OneShotAction<> daubCallback;
    int32_t displayValue = 0;
};

// The card.
class BingoBoardBinder final : public BingoComponent {
public:
    static constexpr float ROTATION_MULTIPLIER = -90;

    void Bind() override;
    // Marks the cells of so many balls, beginning with the one of this index. The callback comes with the last.
    void DaubRange(int32_t startIndex, int32_t count, bool animate, Action callback);
    void OnDaubAnimComplete();
    void CallBingo(const BingoChallengeSubQuestModel &subQuestModel);

    static void Describe(TypeDescription<BingoBoardBinder> type);

private:
    void Build();
    // None where the card has no such cell.
    BingoBoardPieceBinder *Piece(int32_t position) const;

    std::vector<Ref<BingoBoardPieceBinder>> boardPieces;
    BingoView currentModel;
    Norvex::OneShotAction<> daubCallback;
    // Still playing.
    int32_t numPieces = 0;
};

// The wrapped sweet: how many numbers wait, and the button that unwraps the next or offers more.
class BingoCandyBinder final : public BingoComponent {
public:
    void Bind() override { UpdateNumber(false, {}); }

    // The clip must call SetUIToCurrentNumber, and OnUpdateComplete at its end.
    void UpdateNumber(bool animate, Action callback);
    void SetUIToCurrentNumber();
    void OnUpdateComplete();
    // For analytics.
    void NameButton(std::string_view name);

    static void Describe(TypeDescription<BingoCandyBinder> type);

protected:
    void OnCreated() override;

private:
    Ref<Button> revealButton;
    std::string revealTextKey;
    std::string purchaseTextKey;
    Ref<Label> buttonText;
    Ref<Label> ballsPendingText;
    Ref<Image> candy;
    float disabledCandyDesaturateValue = 0;
    Ref<ClipPlayer> animationComponent;
    Ref<AnimationClip> animationClip;
    Norvex::OneShotAction<> updateCallback;
    std::string translatedRevealKey;
    std::string translatedPurchaseKey;
};

// One bingo of the card, with its reward.
class BingoPatternBinder final : public BingoComponent {
public:
    static constexpr float ROTATION_MULTIPLIER = BingoBoardBinder::ROTATION_MULTIPLIER;

    void Bind() override;
    void Unbind() override;
    void SetPattern(int32_t patternIndex);
    void SetGiftImage(const std::string &spriteKey);
    void SetCheckMark(bool value);
    void AnimateOnBingo();
    void AnimateCheck();

    static void Describe(TypeDescription<BingoPatternBinder> type);

private:
    Ref<Image> patternImage;
    Ref<SceneObject> background;
    Ref<SceneObject> checkMark;
    Ref<Image> giftImage;
    Ref<ClipPlayer> animationComponent;
    Ref<AnimationClip> bingoAnimation;
    Ref<AnimationClip> checkAnimation;
    std::vector<Ref<Sprite>> patterns;
    BingoView currentModel;
    LatestSprite gift;
};

// On each canvas of the popup: what it drives there.
class BingoViewSetter final : public AbstractCanvasComponentDriver<BingoView> {
public:
    void Bind() override;
    void Unbind() override;

    // None where there is no such bingo.
    BingoPatternBinder *Pattern(int32_t bingoIndex) const;
    BingoCandyBinder *Candy() const { return candy.Get(); }
    BingoBoardBinder *Board() const { return board.Get(); }

    static void Describe(TypeDescription<BingoViewSetter> type);

private:
    Ref<BingoChallengePopup> bingoPopup;
    Ref<BingoCandyBinder> candy;
    Ref<BingoBoardBinder> board;
    std::vector<Ref<BingoPatternBinder>> patterns;
};

// A tap anywhere ends the guide.
class BingoFTUEView final : public Norvex::AbstractBindableComponent, public IPointerClickHandler {
public:
    void Bind() override {}
    void Unbind() override {}
    void OnPointerClick(PointerEvent &event) override;

    static void Describe(TypeDescription<BingoFTUEView> type);

private:
    Ref<BingoChallengePopup> bingoPopup;
};

}
