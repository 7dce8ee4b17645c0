/*
 * Draws the event's jars: JarView shows a single jar, and JarShelfView a shelf of collected ones
 * with its rewards. JarView::Show sets the colour, the picture and the count, and Fill then counts
 * up to what has been added since the player last looked, keeping that mark in the definition
 * itself. JarShelfView takes its numbers from the model and draws its jars through JarView.
 */
#include "Game/Jars/JarViews.h"

#include "Game/Jars/ZivozirJarPombleModel.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Rewards/RewardHolderView.h"
#include "Game/UI/Sprites/BlockSpriteUtility.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

void JarView::Show(const JarDefinition *definition, int32_t pieces) {
    jar->SetActive(definition != nullptr);
    if (!definition)
        return;
    // A variant without a tint of its own gets a white filling.
    const auto tint = std::ranges::find(tints, definition->Variant(), &Tint::variant);
    filling->SetColor(tint == tints.end() ? Color::White : tint->color);
    const Norvex::ServiceRef<ILevelDataPayload> payload;
    BlockSpriteUtility::GetThemedSpriteByBlock(payload ? payload->DefaultBoardDefinition() : nullptr,
                                               definition->ObjectType(), definition->Variant(),
                                               Delegate(this, &JarView::ShowPicture));
    ShowPieces(pieces, definition->Amount());
}

void JarView::ShowPicture(Sprite *sprite) {
    if (sprite)
        picture->SetSprite(sprite);
}

// An amount of 0 shows an empty jar instead of dividing by 0.
void JarView::ShowPieces(int32_t pieces, int32_t amount) {
    filling->SetFillAmount(amount > 0 ? float(pieces) / float(amount) : 0);
    if (count)
        count->SetText(Format("{0}/{1}", pieces, amount));
}

Routine JarView::Fill(std::shared_ptr<JarDefinition> definition) {
    // Marks the pieces as seen before the first frame, so that a second call doesn't count them
    // again. Going from 3 to 9 pieces in 0.6 seconds, the count after 0.25 seconds is 3 + int(6 *
    // 0.25 / 0.6) = 5.
    const int32_t start = std::exchange(definition->shown, definition->collected);
    const auto way = float(definition->collected - start);
    for (float time = 0; way > 0 && time < secondsToFill; time += FrameTime::Delta()) {
        ShowPieces(start + int32_t(way * time / secondsToFill), definition->Amount());
        co_await NextFrame();
    }
    ShowPieces(definition->collected, definition->Amount());
}

float JarView::Play(std::string_view clip) {
    const auto player = GetComponent<ClipPlayer>();
    const ClipState *state = player ? player->State(clip) : nullptr;
    if (!state)
        return 0;
    player->Play(clip);
    return state->Length();
}

void JarShelfView::Show(const ZivozirJarPombleModel &model, int32_t shelf) {
    const int32_t perShelf = model.JarsPerShelf();
    const auto &collected = model.CollectedJars();
    // The collected jars form one list across all cabinets. With 3 jars per shelf and 4 shelves
    // per cabinet, shelf 2 of cabinet 1 begins at 1 * 12 + 2 * 3 = 18.
    const size_t first = size_t(model.Cabinet() * model.JarsPerCabinet() + shelf * perShelf);
    for (size_t i = 0; i < jars.size(); ++i) {
        jars[i]->Host()->SetActive(int32_t(i) < perShelf);
        // Always shows the jar as full, whatever it holds now: the player may have begun to fill the same jar again.
        const JarDefinition *jar = first + i < collected.size() ? collected[first + i].get() : nullptr;
        jars[i]->Show(jar, jar ? jar->Amount() : 0);
    }
    // GetRewardBundle adds the shelves of earlier cabinets itself, so it takes the index within
    // the cabinet.
    const Norvex::RewardModels bundle = model.GetRewardBundle(shelf);
    for (size_t i = 0; i < rewards.size(); ++i) {
        const bool isThere = i < bundle.size();
        rewards[i]->Host()->SetActive(isThere);
        if (isThere)
            rewards[i]->UpdateViewData(&bundle[i], true);
    }
    // With 0 jars per shelf the comparison of sizes would hold even for an empty list.
    if (tick)
        tick->SetActive(perShelf > 0 && collected.size() >= first + size_t(perShelf));
}

void JarView::Tint::Describe(TypeDescription<Tint> type) { type.Fields<&Tint::variant, &Tint::color>(); }
void JarView::Describe(TypeDescription<JarView> type) {
    type.Base<Component>()
        .Fields<&JarView::jar, &JarView::filling, &JarView::picture, &JarView::count, &JarView::tints,
                &JarView::secondsToFill>();
}
void JarShelfView::Describe(TypeDescription<JarShelfView> type) {
    type.Base<Component>().Fields<&JarShelfView::jars, &JarShelfView::rewards, &JarShelfView::tick>();
}
DESCRIBED_TYPE(JarView, "Tarrowby.JarView")
DESCRIBED_TYPE(JarShelfView, "Tarrowby.JarShelfView")

}
