/*
 * Shows a bingo card on screen and animates it, reading the card but never changing it. Setup
 * copies the state of the card to the spaces at once, while MarkSpace animates one marked number
 * and chooses between a plain mark, a line cascade and a blackout cascade. The cascades are
 * routines that light spaces in steps of CASCADE_STAGGER and end with the completed animation on
 * the spaces they covered. Taps go the other way: a space raises OnButton, and the board turns
 * that into a row and column for OnSelectWildSpace.
 */
#include "Game/LiveEvents/Bingo/BingoV2Board.h"

#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using Card = BingoV2Card;

// --- A space ---

void BingoV2BingoBoardSpace::Setup(const Card::NumberData &data) {
    // Stops a clip left from earlier use, so that it can't go on changing the objects set below.
    spaceAnimation->Stop();
    numberText->SetText(ToText(data.Number()));
    bingoShineTransform->SetLocalScale(Vector3::Zero);
    almostBingoHighlight->SetActive(false);
    // At most one of the two objects shows: a space in a full line has only the golden one, any
    // other marked space only the plain one.
    markedAsBingoObject->SetActive(data.InBingo());
    markedObject->SetActive(data.IsMarked() && !data.InBingo());
}

void BingoV2BingoBoardSpace::PlayBingoMarkedAnimation(bool alreadyMarked) {
    const std::string &fromMarked = bingoFromMarkedAnimationClip->Name();
    const std::string &fromUnmarked = bingoFromUnmarkedAnimationClip->Name();
    // Where two full lines cross, both routines reach the same space. A clip that is already
    // running is left to finish, whichever of the two it is.
    if (!spaceAnimation->IsPlaying(fromMarked) && !spaceAnimation->IsPlaying(fromUnmarked))
        spaceAnimation->Play(alreadyMarked ? fromMarked : fromUnmarked);
}

void BingoV2BingoBoardSpace::PlayBingoCompletedAnimation() {
    // Unlike the marked animation, this one cuts off the clip before it, so that all spaces of a
    // cascade begin the finish together.
    spaceAnimation->Stop();
    spaceAnimation->Play(bingoCompleteAnimationClip->Name());
}

// --- The board ---

void BingoV2BingoBoard::OnCreated() {
    // A space doesn't know its own position, so each handler keeps its index by value: index 7
    // becomes row 1, column 2.
    for (int32_t i = 0; i < std::ssize(spaces); ++i)
        spaces[size_t(i)]->OnButton.Add(
            {this, [this, i] { SelectWildSpace(i / Card::DIMENSION, i % Card::DIMENSION); }});
}

void BingoV2BingoBoard::Setup(const Card &card) {
    // Also ends a selection that is still open, which turns the tooltip buttons on again.
    EnableFreeSpaceSelection(false);
    for (int32_t row = 0; row < Card::DIMENSION; ++row)
        for (int32_t col = 0; col < Card::DIMENSION; ++col) {
            const auto data = card.TryGetNumberData(row, col);
            // A card before Initialize gives no data, and the board may hold fewer spaces than the
            // card. In both cases nothing is set.
            if (BingoV2BingoBoardSpace *space = TryGetSpace(row, col); space && data)
                space->Setup(*data);
        }
    // Must follow the loop, because the Setup of each space stops its animation and would cut off
    // the highlight.
    UpdateAlmostBingoHighlights(card);
}

void BingoV2BingoBoard::EnableFreeSpaceSelection(bool value) {
    spaceButtonCanvasGroup->SetInteractable(value);
    spaceButtonCanvasGroup->SetBlocksRaycasts(value);
    scoreTooltipButton->SetInteractable(!value);
    boardTooltipButton->SetInteractable(!value);
}

void BingoV2BingoBoard::UpdateAlmostBingoHighlights(const Card &card) {
    for (const Card::NumberData &data : card.AlmostBingoSpaces())
        if (BingoV2BingoBoardSpace *space = TryGetSpace(data.Row(), data.Col()))
            space->SetAsAlmostBingo();
}

BingoV2BingoBoardSpace *BingoV2BingoBoard::TryGetSpace(int32_t row, int32_t col) const {
    // Row and column are checked apart, since row 0, column 5 would otherwise pass as index 5, the
    // first space of row 1. The size test covers a list with fewer than 25 spaces.
    const auto isOnCard = [](int32_t place) { return place >= 0 && place < Card::DIMENSION; };
    return isOnCard(row) && isOnCard(col) && row * Card::DIMENSION + col < std::ssize(spaces) ? GetSpace(row, col)
                                                                                              : nullptr;
}

void BingoV2BingoBoard::MarkSpace(const Card &card, int32_t number, Card::MarkResult result, bool shake) {
    // A miss has no space on the card, so it ends here without shake, sound or animation.
    const auto data = card.TryGetNumberData(number);
    BingoV2BingoBoardSpace *const space = data ? TryGetSpace(data->Row(), data->Col()) : nullptr;
    if (!space)
        return;
    // The first shake uses up allowShake, so a series of marks shakes the board once until
    // ResetShakeFlag is called.
    if (shake && allowShake) {
        allowShake = false;
        boardAnimation->Play(shakeAnimationClip->Name());
        boardShakeVibrationDefinition->Vibrate();
    }
    if (result == Card::MarkResult::CompletedBingo) {
        Norvex::Services::Sound()->PlaySound(bingoSFX.Get());
        DoBingoCascade(*space, *data);
    } else if (result == Card::MarkResult::CompletedBlackout) {
        Norvex::Services::Sound()->PlaySound(blackoutBingoSFX.Get());
        DoBlackoutCascade(*space, *data);
    } else {
        space->PlayMarkedAnimation();
    }
}

// --- Cascades ---

void BingoV2BingoBoard::DoBingoCascade(BingoV2BingoBoardSpace &startingSpace, const Card::NumberData &data) {
    // This space goes from unmarked straight to golden, while the routines pass true for the
    // others, which already bear a mark.
    startingSpace.PlayBingoMarkedAnimation(false);
    // One mark can fill up to four lines, as at the centre. Each gets its own routine, and they
    // run side by side.
    for (const Card::Line &line : data.CompletedBingos())
        StartRoutine(LightLine(data.Row(), data.Col(), line));
}

// Lights a line outwards from the marked space, both ways at once. From column 1 of a row,
// distance 1 lights columns 2 and 0, distance 2 only column 3, distance 3 column 4, and distance 4
// finds nothing and ends the loop.
Routine BingoV2BingoBoard::LightLine(int32_t row, int32_t col, Card::Line line) {
    const Card::LineIterators step = Card::GetBingoIterators(line.Type, line.Index);
    // DoBingoCascade has already animated this space, but it must be in the list to join the
    // finish.
    std::vector<BingoV2BingoBoardSpace *> lit(1, GetSpace(row, col));
    co_await WaitForSeconds(CASCADE_STAGGER);
    for (int32_t distance = 1; distance < Card::DIMENSION; ++distance) {
        const size_t before = lit.size();
        for (const int32_t way : {distance, -distance})
            if (BingoV2BingoBoardSpace *space = TryGetSpace(row + way * step.RowDelta, col + way * step.ColDelta)) {
                space->PlayBingoMarkedAnimation(true);
                lit.push_back(space);
            }
        if (lit.size() == before)
            break;
        co_await WaitForSeconds(CASCADE_STAGGER);
    }
    for (BingoV2BingoBoardSpace *space : lit)
        space->PlayBingoCompletedAnimation();
}

void BingoV2BingoBoard::DoBlackoutCascade(BingoV2BingoBoardSpace &startingSpace, const Card::NumberData &data) {
    startingSpace.PlayBingoMarkedAnimation(false);
    StartRoutine(LightAll(GetBlackoutCascadeOrder(data.Row(), data.Col())));
}

// A breadth-first search in which only spaces that share a side are neighbours. From the centre it
// gives four waves of 4, 8, 8 and 4 spaces, from a corner eight waves.
BingoV2BingoBoard::Waves BingoV2BingoBoard::GetBlackoutCascadeOrder(int32_t row, int32_t col) {
    std::array<bool, Card::NUM_SPACES> isReached{};
    isReached[size_t(row * Card::DIMENSION + col)] = true;
    Waves waves{{row * Card::DIMENSION + col}};
    while (!waves.back().empty()) {
        std::vector<int32_t> next;
        for (const int32_t space : waves.back())
            for (const auto &[rowStep, colStep] : {std::pair(0, 1), {0, -1}, {1, 0}, {-1, 0}}) {
                const int32_t toRow = space / Card::DIMENSION + rowStep, toCol = space % Card::DIMENSION + colStep;
                const int32_t index = toRow * Card::DIMENSION + toCol;
                // The bounds are tested first, as the index means nothing for a place off the
                // card. The exchange sets the flag while testing it, so a space with two lit
                // neighbours enters only one wave.
                if (std::min(toRow, toCol) >= 0 && std::max(toRow, toCol) < Card::DIMENSION &&
                    !std::exchange(isReached[size_t(index)], true))
                    next.push_back(index);
            }
        waves.push_back(std::move(next));
    }
    // The first wave is the starting space, which is animated already, and the last is the empty
    // one that ended the loop.
    waves.erase(waves.begin());
    waves.pop_back();
    return waves;
}

// Takes the waves by value, so that the routine still has them after DoBlackoutCascade has
// returned.
Routine BingoV2BingoBoard::LightAll(Waves waves) {
    co_await WaitForSeconds(CASCADE_STAGGER);
    for (const std::vector<int32_t> &wave : waves) {
        for (const int32_t space : wave)
            spaces[size_t(space)]->PlayBingoMarkedAnimation(true);
        co_await WaitForSeconds(CASCADE_STAGGER);
    }
    // Goes over the spaces and not the waves, which leave out the starting space.
    for (const Ref<BingoV2BingoBoardSpace> &space : spaces)
        space->PlayBingoCompletedAnimation();
}

void BingoV2BingoBoardSpace::Describe(TypeDescription<BingoV2BingoBoardSpace> type) {
    using Self = BingoV2BingoBoardSpace;
    type.Base<Component>()
        .Fields<&Self::numberText, &Self::markedObject, &Self::markedAsBingoObject, &Self::bingoShineTransform,
                &Self::almostBingoHighlight, &Self::spaceAnimation, &Self::markedAnimationClip,
                &Self::almostBingoAnimationClip, &Self::bingoFromUnmarkedAnimationClip,
                &Self::bingoFromMarkedAnimationClip, &Self::bingoCompleteAnimationClip>()
        .Methods<&Self::OnButtonClick>();
}
void BingoV2BingoBoard::Describe(TypeDescription<BingoV2BingoBoard> type) {
    using Self = BingoV2BingoBoard;
    type.Base<Component>()
        .Fields<&Self::spaces, &Self::boardAnimation, &Self::shakeAnimationClip, &Self::spaceButtonCanvasGroup,
                &Self::bingoSFX, &Self::blackoutBingoSFX, &Self::boardShakeVibrationDefinition,
                &Self::boardTooltipButton, &Self::scoreTooltipButton>()
        .Methods<&Self::SelectWildSpace>();
}
DESCRIBED_TYPE(BingoV2BingoBoardSpace, "Tarrowby.BingoV2BingoBoardSpace")
DESCRIBED_TYPE(BingoV2BingoBoard, "Tarrowby.BingoV2BingoBoard")

}
