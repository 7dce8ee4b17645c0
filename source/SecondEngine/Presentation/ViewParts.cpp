/*
 * Keeps parts of a block's view in step with the block's state. A chain piece gets the whole chain
 * by message, finds its own place in it, and derives its sprite, mirroring and rotation from the
 * directions around it. The sprite switcher maps hit points to pictures, using the same helper as
 * the chain to skip repeated indices. The helper controller listens to its block's parameters,
 * feeds the remaining time to an EventSequence, and stops listening when the time is up or the
 * object returns to its pool.
 */
#include "SecondEngine/Presentation/ViewParts.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/Transform.h"
#include "SecondEngine/Events/Handlers.h"

#include <algorithm>

namespace PuzzleGame {

using Key = Directions::Key;

void ChainedBlockController::Describe(TypeDescription<ChainedBlockController> type) {
    using Self = ChainedBlockController;
    type.Base<BlockViewComponent>()
        .Fields<&Self::sprites, &Self::spriteRenderer, &Self::scalingTransform, &Self::nextCellDir, &Self::refresh,
                &Self::maxTailIndex, &Self::headIndex, &Self::bodyIndex, &Self::corner1Index, &Self::corner2Index,
                &Self::corner3Index, &Self::corner4Index>()
        .Mark(Handlers<&Self::OnExecute>());
}
DESCRIBED_TYPE(ChainedBlockController, "PuzzleGame.ChainedBlockController")
void SpriteSwitcher::Describe(TypeDescription<SpriteSwitcher> type) {
    type.Base<BlockViewComponent>()
        .Fields<&SpriteSwitcher::sprites, &SpriteSwitcher::spriteRenderer, &SpriteSwitcher::hitPointsTrait>()
        .Methods<&SpriteSwitcher::Next>()
        .Mark(Handlers<&SpriteSwitcher::Set, &SpriteSwitcher::Next>());
}
DESCRIBED_TYPE(SpriteSwitcher, "PuzzleGame.SpriteSwitcher")
void EventSequence::Entry::Describe(TypeDescription<Entry> type) { type.Fields<&Entry::time, &Entry::action>(); }
void EventSequence::Describe(TypeDescription<EventSequence> type) { type.Fields<&EventSequence::entries>(); }
void HelperController::Describe(TypeDescription<HelperController> type) {
    type.Base<Component>().Fields<&HelperController::lifeSequence>();
}
DESCRIBED_TYPE(HelperController, "PuzzleGame.HelperController")

// --- Chains ---

void ChainedBlockController::InitialSetup(const Block &shownBlock) {
    // The scale is read only before the first block is set. Later Turn() may have mirrored it, and
    // a negative width would be taken for the initial one.
    if (!block)
        initialScale = scalingTransform->LocalScale();
    block = shownBlock;
}

void ChainedBlockController::OnExecute(const Ref<Trait> &trait, const BlockParameter &value) {
    // Both must fit: the message has to be `refresh` and its value a list of blocks. Anything else
    // is ignored.
    if (const auto *chain = value.As<std::vector<Block>>(); chain && trait == refresh)
        OnRefresh(*chain);
}

Key ChainedBlockController::WayOf(const Block &link) const { return Key(link.GetTraitValue(nextCellDir)); }

void ChainedBlockController::OnRefresh(const std::vector<Block> &chain) {
    const auto own = std::ranges::find(chain, block);
    if (own == chain.end())
        return;
    const Key way = WayOf(block);
    // The last piece is tested before the first, so a chain of one block is shown as a tail.
    if (own + 1 == chain.end()) {
        // A tail has no next piece, so it takes the direction that leads into it from the piece
        // before. A single block has only its own direction.
        const Key end = own == chain.begin() ? way : WayOf(*(own - 1));
        // With a `maxTailIndex` of 3, a tail after two blocks shows sprite 2, and a tail after
        // five blocks shows sprite 3.
        SetSprite(std::min(maxTailIndex, int32_t(own - chain.begin())));
        Turn(EndScaleX(end), EndRotation(end));
    } else if (own == chain.begin()) {
        SetSprite(headIndex);
        Turn(EndScaleX(way), EndRotation(way));
    } else {
        // The way of the previous piece leads into this one, and its own way leads out.
        const Key previous = WayOf(*(own - 1));
        SetSprite(BodyIndex(previous, way));
        Turn(BodyScaleX(previous, way), BodyRotation(previous, way));
    }
}

// Two turns share each corner picture, because they join the same two sides. Going N and then E
// enters from the south and leaves to the east; going W and then S joins the same sides in
// reverse, so both give `corner3Index`. Pairs not in the table, such as straight ones, get
// `bodyIndex`.
int32_t ChainedBlockController::BodyIndex(Key previous, Key next) const {
    const struct {
        Key previous, next;
        int32_t index;
    } corners[]{{Key::N, Key::E, corner3Index}, {Key::N, Key::W, corner4Index}, {Key::S, Key::E, corner2Index},
                {Key::S, Key::W, corner1Index}, {Key::E, Key::N, corner1Index}, {Key::E, Key::S, corner4Index},
                {Key::W, Key::N, corner2Index}, {Key::W, Key::S, corner3Index}};
    for (const auto &corner : corners) {
        if (corner.previous == previous && corner.next == next)
            return corner.index;
    }
    return bodyIndex;
}

// True only for a straight piece along E or W, which is shown by turning the upright body by 90
// degrees. Corners have pictures of their own and aren't turned.
static bool IsLyingBody(Key previous, Key next) { return previous == next && (next == Key::E || next == Key::W); }
int32_t ChainedBlockController::BodyScaleX(Key previous, Key next) { return IsLyingBody(previous, next) ? -100 : 100; }
int32_t ChainedBlockController::BodyRotation(Key previous, Key next) { return IsLyingBody(previous, next) ? 90 : 0; }
// A negative width mirrors the sprite. Together with EndRotation(), N gives -100 and 180 degrees,
// E -100 and 90, W 100 and 270, and S 100 and 0.
int32_t ChainedBlockController::EndScaleX(Key direction) {
    return direction == Key::N || direction == Key::E ? -100 : 100;
}
int32_t ChainedBlockController::EndRotation(Key direction) {
    return direction == Key::N ? 180 : direction == Key::E ? 90 : direction == Key::W ? 270 : 0;
}

// Shows the picture with this index. If there is none, the current picture stays.
static void ShowSprite(const std::vector<Ref<Sprite>> &sprites, int32_t index, int32_t &currentIndex,
                       SpriteRenderer &renderer) {
    // The new index is stored even if no picture has it, so SpriteSwitcher::Next() counts on from
    // there.
    if (std::exchange(currentIndex, index) != index && index >= 0 && index < std::ssize(sprites))
        renderer.SetSprite(sprites[size_t(index)].Get());
}

void ChainedBlockController::SetSprite(int32_t index) { ShowSprite(sprites, index, currentIndex, *spriteRenderer); }

void ChainedBlockController::Turn(int32_t scaleX, int32_t rotationZ) {
    // Starts from the initial scale, not the current one, so repeated turns don't add up: an
    // initial width of 0.8 with -100 percent always gives -0.8.
    scalingTransform->SetLocalScale({initialScale.x * float(scaleX) / 100, initialScale.y, initialScale.z});
    scalingTransform->SetRotation(Quaternion::Euler({0, 0, float(rotationZ)}));
}

// --- Hit points ---

void SpriteSwitcher::InitialSetup(const Block &block) { Set(block.GetTraitValue(hitPointsTrait) - 1); }
// Three hit points show picture 2, and each Next() goes one lower. Below picture 0 the last
// picture stays.
void SpriteSwitcher::Set(int32_t index) { ShowSprite(sprites, index, currentIndex, *spriteRenderer); }

// --- Helper blocks ---

void EventSequence::SetTime(Fix64 fixedTime) {
    const float time = fixedTime.ToFloat();
    const Entry *chosen = nullptr;
    for (const Entry &entry : entries) {
        // The first entry is the fallback, whatever its time. With entries at 0, 3 and 8, a time
        // of 5 picks 3, and so does exactly 8, because an entry must lie strictly before the given
        // time.
        if (!chosen || (entry.time < time && entry.time > chosen->time))
            chosen = &entry;
    }
    if (std::exchange(priorEntry, chosen) != chosen && chosen)
        chosen->action.Invoke();
}

void HelperController::Initialize(const Block &helperBlock, const Ref<Trait> &trait) {
    // Leaves the former block first; otherwise its messages would still arrive here along with
    // those of the new one.
    Forget();
    block = helperBlock;
    helperTrait = trait;
    block.OnParameter().Add(Delegate(this, &HelperController::OnParameter));
}

// May be called repeatedly: once the block is cleared, it does nothing.
void HelperController::Forget() {
    if (block)
        block.OnParameter().Remove(Delegate(this, &HelperController::OnParameter));
    block = nullptr;
}

void HelperController::OnParameter(const Ref<Trait> &trait, const BlockParameter &value) {
    const Fix64 *time = value.As<Fix64>();
    if (!time || trait != helperTrait)
        return;
    const Fix64 left = *time;
    // Comes before the check for the end, so the sequence still gets the final time.
    lifeSequence.SetTime(left);
    if (left <= Fix64())
        Forget();
}

void HelperController::OnActionOnGet() { Host()->SetActive(true); }
void HelperController::OnActionOnRelease() {
    // Unsubscribes before the object is put away, so that the old block can't drive it while it
    // lies in the pool.
    Forget();
    Host()->SetActive(false);
}

}
