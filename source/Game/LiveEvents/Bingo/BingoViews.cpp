/*
 * Draws the card, the sweet and the bingos of the challenge popup, and plays their clips.
 * BingoViewSetter gives the parts of one canvas the popup's view model, and the board and the
 * bingos compare it with the one they saw last, to repeat their set-up only for a new one.
 * Completion travels upwards: a cell's clip calls OnDaubComplete, the board counts the cells down,
 * and the last one invokes the callback given to DaubRange. That callback may also run before the
 * call returns, when nothing is animated.
 */
#include "Game/LiveEvents/Bingo/BingoViews.h"

#include "Game/LiveEvents/Bingo/BingoChallengePopup.h"
#include "Game/LiveEvents/Bingo/BingoChallengeQuestModels.h"
#include "Game/UI/Sprites/ISpriteService.h"

#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// The counts are copied once. They don't follow the model afterwards, so whoever plays the clips
// has to advance them.
BingoViewModel::BingoViewModel(BingoChallengeQuestModel &model)
    : BingoModel(&model), BallsPending(model.BallsPending()), BallsOnBoard(model.BallsOnBoard()) {}

// Gives 0 for an index outside the list, so a card with more cells than numbers doesn't read past
// the end.
static int32_t NumberAt(const std::vector<int32_t> &numbers, int32_t index) {
    return index >= 0 && size_t(index) < numbers.size() ? numbers[size_t(index)] : 0;
}

static void PlayClip(const Ref<ClipPlayer> &player, const Ref<AnimationClip> &clip) {
    if (!player || !clip)
        return;
    player->Stop();
    // Play takes a name, so the clip is first added to the player, and the name of the resulting
    // state is used.
    player->Play(player->AddClip(clip.Get())->Name());
}
// Moves interrupted clips to their end.
static void FinishClips(const Ref<ClipPlayer> &player) {
    if (!player || !player->IsPlaying())
        return;
    // In normalized time 1 is the end of a clip, whatever its length.
    for (ClipState *const state : player->States())
        state->SetNormalizedTime(1);
}
static void TurnTo(Component &part, float degrees) { part.GetTransform()->SetLocalEulerAngles({0, 0, degrees}); }

// --- A cell ---

void BingoBoardPieceBinder::MarkDaubed(bool value, bool animate, Action callback) {
    daub->SetActive(value);
    // Stored before the branch below, which may invoke it at once.
    daubCallback.Set(std::move(callback));
    background->SetSprite((value ? darkBackground : lightBackground).Get());
    // An animated cell completes when its clip calls OnDaubComplete. Without a clip, or when the
    // mark is removed, it completes here, before this method returns.
    if (value && animate && daubAnimation)
        PlayClip(animationComponent, daubAnimation);
    else
        OnDaubComplete();
}
void BingoBoardPieceBinder::AnimateOnBingo() { PlayClip(animationComponent, bingoAnimation); }
void BingoBoardPieceBinder::SetDisplayValue(int32_t value) {
    // The exchange stores the new number and yields the old one, so the label is written only on a
    // change.
    if (std::exchange(displayValue, value) != value)
        boardNumber->SetText(ToText(value));
}
// Calls OnDaubComplete, since an interrupted clip no longer does, and the popup waits for it.
void BingoBoardPieceBinder::Unbind() {
    FinishClips(animationComponent);
    OnDaubComplete();
}

// --- The card ---

void BingoBoardBinder::Bind() {
    if (!ViewModel() || !ViewModel()->BingoModel)
        return;
    // Binding again with the same view model keeps the cells and only marks them again.
    if (currentModel != ViewModel())
        Build();
    // Uses the view model's count, not the challenge's, so balls whose clips are still to come
    // stay unmarked.
    DaubRange(0, ViewModel()->BallsOnBoard, false, {});
}

void BingoBoardBinder::Build() {
    currentModel = ViewModel();
    const BingoChallengeQuestModel &bingo = *currentModel->BingoModel;
    // Each step of Rotation is a quarter turn. A rotation of 1 turns the card by -90 degrees and
    // each cell by +90, which keeps the numbers upright.
    const float degrees = float(bingo.Rotation()) * ROTATION_MULTIPLIER;
    TurnTo(*this, degrees);
    boardPieces.clear();
    // A negative cap would become a huge size_t, hence the lower limit of 0.
    boardPieces.reserve(size_t(std::max(0, bingo.BallsCap())));
    const std::vector<int32_t> numbers = bingo.Board();
    // The order in which the children are found becomes their position, so it must match the
    // positions in Board, Order and WinPositions.
    for (BingoBoardPieceBinder *const piece : GetComponentsInChildren<BingoBoardPieceBinder>(true)) {
        piece->Reset();
        TurnTo(*piece, -degrees);
        // The size of the list is the index of the cell about to be added, so this has to come
        // before emplace_back.
        piece->SetDisplayValue(NumberAt(numbers, int32_t(boardPieces.size())));
        boardPieces.emplace_back(piece);
    }
}

BingoBoardPieceBinder *BingoBoardBinder::Piece(int32_t position) const {
    return position >= 0 && size_t(position) < boardPieces.size() ? boardPieces[size_t(position)].Get() : nullptr;
}

// The range counts balls, and Order maps each ball to a position. With the order 7, 3, 12, a start
// of 1 and a count of 2 mark the cells at 3 and 12. Balls beyond the order and positions without a
// cell are left out, and aren't waited for.
void BingoBoardBinder::DaubRange(int32_t startIndex, int32_t count, bool animate, Action callback) {
    std::vector<BingoBoardPieceBinder *> pieces;
    const std::vector<int32_t> order = ViewModel()->BingoModel->Order();
    for (int32_t ball = startIndex; ball < startIndex + count && size_t(ball) < order.size(); ++ball)
        if (BingoBoardPieceBinder *const piece = Piece(order[size_t(ball)]))
            pieces.push_back(piece);
    // The count must be final before the first cell is marked, since cells without a clip report
    // back inside the loop. If it grew along with the loop, it would reach 0 at the first cell and
    // call back too early.
    numPieces = int32_t(pieces.size());
    if (pieces.empty())
        return callback();
    daubCallback.Set(std::move(callback));
    for (BingoBoardPieceBinder *const piece : pieces)
        piece->MarkDaubed(true, animate, Delegate(this, &BingoBoardBinder::OnDaubAnimComplete));
}
void BingoBoardBinder::OnDaubAnimComplete() {
    if (--numPieces == 0)
        daubCallback.Invoke();
}

// Starts the clips of all winning cells together and doesn't report when they end.
void BingoBoardBinder::CallBingo(const BingoChallengeSubQuestModel &subQuestModel) {
    for (const int32_t position : subQuestModel.WinPositions())
        if (BingoBoardPieceBinder *const piece = Piece(position))
            piece->AnimateOnBingo();
}

// --- Sweet with waiting balls ---

void BingoCandyBinder::OnCreated() {
    // Both captions are translated once, at creation. SetUIToCurrentNumber only chooses between
    // them.
    translatedRevealKey = Services::Translation()->Translate(revealTextKey);
    translatedPurchaseKey = Services::Translation()->Translate(purchaseTextKey);
    BingoComponent::OnCreated();
}

void BingoCandyBinder::UpdateNumber(bool animate, Action callback) {
    updateCallback.Set(std::move(callback));
    // The number isn't changed on this path. The clip does that through SetUIToCurrentNumber, so
    // that the text changes in step with the motion.
    if (animate && animationClip)
        return PlayClip(animationComponent, animationClip);
    SetUIToCurrentNumber();
    OnUpdateComplete();
}

void BingoCandyBinder::SetUIToCurrentNumber() {
    static const PropertyName desaturate("_Desaturate");
    // A missing view model counts as no waiting balls, so the sweet gets its disabled look and the
    // button offers a purchase.
    const int32_t pending = ViewModel() ? ViewModel()->BallsPending : 0;
    candy->Material()->SetFloat(desaturate, pending > 0 ? 0 : disabledCandyDesaturateValue);
    ballsPendingText->SetText(Format("x{0}", pending));
    buttonText->SetText(pending > 0 ? translatedRevealKey : translatedPurchaseKey);
}

void BingoCandyBinder::OnUpdateComplete() {
    // Stopped before the callback runs, because that may start the clip again, and a later stop
    // would cut it off.
    if (animationComponent)
        animationComponent->Stop();
    updateCallback.Invoke();
}

void BingoCandyBinder::NameButton(std::string_view name) {
    if (revealButton)
        revealButton->Host()->SetName(std::string(name));
}

// --- A bingo ---

void BingoPatternBinder::Bind() {
    if (currentModel == ViewModel() || !ViewModel() || !ViewModel()->BingoModel)
        return;
    currentModel = ViewModel();
    // The same angle as the card's, so that the pictured pattern matches the cells as the player
    // sees them. Only the picture turns, not the gift or the check mark.
    TurnTo(*patternImage, float(currentModel->BingoModel->Rotation()) * ROTATION_MULTIPLIER);
}
// No callback depends on these clips, so unlike a cell's Unbind this has nothing to complete.
void BingoPatternBinder::Unbind() { FinishClips(animationComponent); }

void BingoPatternBinder::SetPattern(int32_t patternIndex) {
    if (patternIndex >= 0 && size_t(patternIndex) < patterns.size())
        patternImage->SetSprite(patterns[size_t(patternIndex)].Get());
}
void BingoPatternBinder::SetGiftImage(const std::string &spriteKey) {
    const ServiceRef<ISpriteService> sprites;
    // An empty key leaves the gift's image as it is.
    if (!spriteKey.empty() && sprites)
        gift.Load(giftImage.Get(), sprites->GetSpriteReference(spriteKey));
}
void BingoPatternBinder::SetCheckMark(bool value) {
    checkMark->SetActive(value);
    background->SetActive(value);
    // The picture gives way to the check mark and its background, so the two states never overlap.
    patternImage->Host()->SetActive(!value);
}
void BingoPatternBinder::AnimateOnBingo() { PlayClip(animationComponent, bingoAnimation); }
void BingoPatternBinder::AnimateCheck() {
    // Without the clip nothing changes, not even the background. With it, the background and the
    // picture switch as in SetCheckMark, but the check mark's own object isn't touched here.
    if (!checkAnimation)
        return;
    PlayClip(animationComponent, checkAnimation);
    background->SetActive(true);
    patternImage->Host()->SetActive(false);
}

// --- The parts of a canvas ---

void BingoViewSetter::Bind() {
    bingoPopup->SetCurrentViewSetter(this);
    // The parts get the view model before the base class's Bind below, since their own Bind
    // methods read it.
    SetupComponents(bingoPopup->ViewModel());
    if (BingoChallengeQuestModel *const bingo = bingoPopup->BingoModel()) {
        for (const auto &[id, quest] : bingo->GetSubQuests<IQuestModel>()) {
            const auto *const subQuest = dynamic_cast<const BingoChallengeSubQuestModel *>(quest);
            BingoPatternBinder *const pattern = subQuest ? Pattern(subQuest->BingoIndex()) : nullptr;
            // Skips quests of another type and bingos that have no view on this canvas.
            if (!pattern)
                continue;
            pattern->SetPattern(subQuest->PatternIndex());
            // The popup's current sub-quest gets no check mark here, even if its rewards have
            // already been granted.
            if (subQuest != bingoPopup->SubQuestModel())
                pattern->SetCheckMark(subQuest->State() == QuestModelState::RewardsGranted);
            pattern->SetGiftImage(subQuest->GiftImageOverride());
        }
    }
    AbstractCanvasComponentDriver::Bind();
}

void BingoViewSetter::Unbind() {
    // The setter of another canvas may have registered itself in the meantime, and must not be
    // cleared by this one.
    if (bingoPopup->CurrentViewSetter() == this)
        bingoPopup->SetCurrentViewSetter(nullptr);
    AbstractCanvasComponentDriver::Unbind();
}

BingoPatternBinder *BingoViewSetter::Pattern(int32_t bingoIndex) const {
    return bingoIndex >= 0 && size_t(bingoIndex) < patterns.size() ? patterns[size_t(bingoIndex)].Get() : nullptr;
}

void BingoFTUEView::OnPointerClick(PointerEvent &) { bingoPopup->OnFTUEComplete(); }

void BingoComponent::Describe(TypeDescription<BingoComponent> type) { type.Base<AbstractBindableComponent>(); }
void BingoBoardPieceBinder::Describe(TypeDescription<BingoBoardPieceBinder> type) {
    using Self = BingoBoardPieceBinder;
    // Nothing in the class assigns these fields, so they have to be listed here to be filled.
    // OnDaubComplete is listed because the clip calls it.
    type.Base<BingoComponent>()
        .Fields<&Self::boardNumber, &Self::daub, &Self::animationComponent, &Self::daubAnimation, &Self::bingoAnimation,
                &Self::background, &Self::darkBackground, &Self::lightBackground>()
        .Methods<&Self::OnDaubComplete>();
}
// Lists no fields, since Build finds the cells among the children.
void BingoBoardBinder::Describe(TypeDescription<BingoBoardBinder> type) { type.Base<BingoComponent>(); }
void BingoCandyBinder::Describe(TypeDescription<BingoCandyBinder> type) {
    using Self = BingoCandyBinder;
    // The two methods are those that the clip must call: one to change the number, the other at
    // its end.
    type.Base<BingoComponent>()
        .Fields<&Self::revealButton, &Self::revealTextKey, &Self::purchaseTextKey, &Self::buttonText,
                &Self::ballsPendingText, &Self::candy, &Self::disabledCandyDesaturateValue, &Self::animationComponent,
                &Self::animationClip>()
        .Methods<&Self::SetUIToCurrentNumber, &Self::OnUpdateComplete>();
}
void BingoPatternBinder::Describe(TypeDescription<BingoPatternBinder> type) {
    using Self = BingoPatternBinder;
    type.Base<BingoComponent>()
        .Fields<&Self::patternImage, &Self::background, &Self::checkMark, &Self::giftImage, &Self::animationComponent,
                &Self::bingoAnimation, &Self::checkAnimation, &Self::patterns>();
}
void BingoViewSetter::Describe(TypeDescription<BingoViewSetter> type) {
    type.Base<AbstractCanvasComponentDriver<BingoView>>()
        .Fields<&BingoViewSetter::bingoPopup, &BingoViewSetter::candy, &BingoViewSetter::board,
                &BingoViewSetter::patterns>();
}
void BingoFTUEView::Describe(TypeDescription<BingoFTUEView> type) {
    type.Base<AbstractBindableComponent>().Fields<&BingoFTUEView::bingoPopup>();
}
DESCRIBED_TYPE(BingoComponent, "Tarrowby.BingoComponent")
DESCRIBED_TYPE(BingoBoardPieceBinder, "Tarrowby.BingoBoardPieceBinder")
DESCRIBED_TYPE(BingoBoardBinder, "Tarrowby.BingoBoardBinder")
DESCRIBED_TYPE(BingoCandyBinder, "Tarrowby.BingoCandyBinder")
DESCRIBED_TYPE(BingoPatternBinder, "Tarrowby.BingoPatternBinder")
DESCRIBED_TYPE(BingoViewSetter, "Tarrowby.BingoViewSetter")
DESCRIBED_TYPE(BingoFTUEView, "Tarrowby.BingoFTUEView")

}
