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

// What the popup's parts show. While clips play, its counts lag behind those of the challenge. Each opening of the
// popup makes a new object, so that the parts start afresh.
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

    // The clip must call OnDaubComplete at its end, which invokes the callback.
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
    // Both clips may be null.
    Ref<AnimationClip> daubAnimation;
    Ref<AnimationClip> bingoAnimation;
    Ref<Image> background;
    Ref<Sprite> darkBackground;
    Ref<Sprite> lightBackground;
    Norvex::OneShotAction<> daubCallback;
    int32_t displayValue = 0;
};

// The card with its cells.
class BingoBoardBinder final : public BingoComponent {
public:
    static constexpr float ROTATION_MULTIPLIER = -90;

    void Bind() override;
    // Marks the cells of these balls on the card, and calls back after the last one.
    void DaubRange(int32_t startIndex, int32_t count, bool animate, Action callback);
    void OnDaubAnimComplete();
    void CallBingo(const BingoChallengeSubQuestModel &subQuestModel);

    static void Describe(TypeDescription<BingoBoardBinder> type);

private:
    void Build();
    // Null if the card has no such cell.
    BingoBoardPieceBinder *Piece(int32_t position) const;

    std::vector<Ref<BingoBoardPieceBinder>> boardPieces;
    BingoView currentModel;
    Norvex::OneShotAction<> daubCallback;
    // The number of cells whose clip is still playing.
    int32_t numPieces = 0;
};

// The wrapped sweet. It shows how many balls wait, and has the button that unwraps the next one or sells more.
class BingoCandyBinder final : public BingoComponent {
public:
    void Bind() override { UpdateNumber(false, {}); }

    // With animate, plays a clip that must call SetUIToCurrentNumber, and OnUpdateComplete at its end.
    void UpdateNumber(bool animate, Action callback);
    void SetUIToCurrentNumber();
    void OnUpdateComplete();
    // The button's name is reported to analytics.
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

// Sets up the bingo's views on one canvas of the popup.
class BingoViewSetter final : public AbstractCanvasComponentDriver<BingoView> {
public:
    void Bind() override;
    void Unbind() override;

    // Null if there is no such bingo.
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

// The guide for beginners. A tap anywhere ends it.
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
