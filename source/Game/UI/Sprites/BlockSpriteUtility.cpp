/*
 * Finds the sprite of a block or modifier and passes it to a callback. The board's definitions are
 * searched first and answer before the call returns. Otherwise the sprite service is asked by key,
 * and its answer may come later, so callers can't rely on either timing. Both public methods share
 * this path and differ only in whether a themed sprite is preferred.
 */
#include "Game/UI/Sprites/BlockSpriteUtility.h"

#include "Game/Themes/BlockThemeBinders.h"
#include "Game/UI/Sprites/ISpriteService.h"
#include "MatchGame/Board/BoardDefinition.h"
#include "MatchGame/Presentation/Views/BlockView.h"

#include "Engine/Services/Services.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"

namespace Tarrowby {

namespace {

// Searches the list itself, since the definition's lookup tables are only filled when a board is created from it.
template <typename Definitions>
const auto *DefinitionNamed(const Definitions &definitions, std::string_view name) {
    // Entries are compared by id, and null entries are skipped. The result points into the
    // definitions and is only valid as long as they are.
    const MatchGame::NameId id(name);
    const auto found = std::ranges::find_if(definitions, [&](const auto &each) { return each && each->Id() == id; });
    return found == definitions.end() ? nullptr : found->Get();
}

// With two data entries, the indices 0 and 1 are valid, while -1 and 2 give null.
MatchGame::BlockView *ViewOfVariant(const MatchGame::VariantDefinition *variant, int32_t viewIndex) {
    const bool hasIt = variant && viewIndex >= 0 && size_t(viewIndex) < variant->data.size();
    return hasIt ? variant->data[viewIndex].view.Get() : nullptr;
}

// Blocks come before modifiers. A type that is no block, or a block without this variant, is
// looked up among the modifiers. Once the block's variant is found, a missing view gives null at
// once, and the modifiers aren't tried.
Sprite *SpriteOfDefinitions(const MatchGame::BoardDefinition &board, std::string_view type, std::string_view variant,
                            int32_t viewIndex, bool isThemed) {
    const auto *block = DefinitionNamed(board.blockDefinitions, type);
    if (const auto *ofBlock = block ? DefinitionNamed(block->VariantDefinitions(), variant) : nullptr) {
        const MatchGame::BlockView *view = ViewOfVariant(ofBlock, viewIndex);
        if (!view)
            return nullptr;
        // The binder is optional and may have no themed sprite. In both cases the view's own
        // sprite is used.
        const auto binder = isThemed ? view->GetComponent<BlockThemeBinder>() : nullptr;
        Sprite *seasonal = binder ? binder->ThemedBlockSprite() : nullptr;
        return seasonal ? seasonal : view->Sprite();
    }
    // A modifier has a single variant, so the requested variant's name plays no part here.
    const auto *modifier = DefinitionNamed(board.modifierDefinitions, type);
    const MatchGame::BlockView *view = modifier ? ViewOfVariant(modifier->Variant(), viewIndex) : nullptr;
    return view ? view->Sprite() : nullptr;
}

void GetSpriteInternal(const MatchGame::BoardDefinition *board, std::string_view type, std::string_view variant,
                       const BlockSpriteUtility::Callback &callback, int32_t viewIndex, bool isThemed) {
    if (!callback)
        return;
    // The sprite for ANY_VARIANT isn't among the board's definitions.
    const bool isOne = board && variant != MatchGame::VariantDefinition::ANY_VARIANT;
    // Null from the definitions isn't the final answer, but leads on to the sprite service.
    if (Sprite *sprite = isOne ? SpriteOfDefinitions(*board, type, variant, viewIndex, isThemed) : nullptr)
        return callback(sprite);
    const Norvex::ServiceRef<ISpriteService> sprites;
    // The key is in lower case: type "Box" and variant "Red" give "box_red".
    const std::string key = ToLower(Format("{0}_{1}", type, variant));
    // A missing service, an unknown key and a null load all end in a callback with null. The
    // callback is copied for the load, since the reference may be gone when the load finishes.
    if (const auto load = sprites && sprites->ContainsKey(key) ? sprites->TryLoadSprite(key, true) : nullptr)
        load->WithValue([callback](const Ref<Sprite> &loaded) { callback(loaded.Get()); });
    else
        callback(nullptr);
}

}

void BlockSpriteUtility::GetSpriteByBlock(const MatchGame::BoardDefinition *boardDefinition, std::string_view type,
                                          std::string_view variant, Callback callback, int32_t viewIndex) {
    GetSpriteInternal(boardDefinition, type, variant, callback, viewIndex, false);
}

void BlockSpriteUtility::GetThemedSpriteByBlock(const MatchGame::BoardDefinition *boardDefinition,
                                                std::string_view type, std::string_view variant, Callback callback,
                                                int32_t viewIndex) {
    GetSpriteInternal(boardDefinition, type, variant, callback, viewIndex, true);
}

}
