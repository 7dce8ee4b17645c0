/*
 * Fills the popup of a collection event with the pictures and texts of the quest's variant.
 * BindThemeData looks the variant up in the theme, replaces a missing block picture with the one
 * from the board and missing text keys with the defaults, and registers the sprite atlases last.
 * It does nothing without a quest, so SetQuestModel has to come first.
 */
#include "Game/LiveEvents/ChestnutTime/CollectionTimePopupThemeBinder.h"

#include "Game/Levels/LevelDataPayload.h"
#include "Game/UI/Sprites/BlockSpriteUtility.h"
#include "Game/UI/Sprites/ISpriteService.h"

#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// The piece's picture on the board; null if it has to be loaded first.
static Sprite *FindBlockSprite(const IQuestForPieces &quest) {
    Sprite *found = nullptr;
    // The callback writes to a local variable, so it is tied to a target that dies with this call;
    // a sprite that loads later must not be written to 'found'.
    const Target untilReturn;
    const ServiceRef<ILevelDataPayload> level;
    BlockSpriteUtility::GetSpriteByBlock(level ? level->DefaultBoardDefinition() : nullptr, quest.ObjectType(),
                                         quest.Variant(), {&untilReturn, [&found](Sprite *sprite) { found = sprite; }});
    return found;
}

void CollectionTimePopupThemeBinder::BindThemeData(CollectionTimeThemeData *themeData) {
    if (!questModel)
        return;
    const CollectionTimeThemeData::EventData *variant =
        themeData ? themeData->GetEventDataVariant(questModel->Variant()) : nullptr;
    Sprite *block = variant ? variant->BlockSprite.Get() : nullptr;
    if (!block)
        block = FindBlockSprite(*questModel);
    // If neither source has a sprite yet, the image keeps the one it had.
    if (block)
        blockImage->SetSprite(block);
    bannerImage.BindSprite(variant ? variant->PopupBanner.Get() : nullptr);
    // A variant is only found in theme data, so themeData is not null when it is read here.
    characterImage.BindSprite(variant ? themeData->PopupCharacter.Get() : nullptr);

    const auto keyOr = [](const std::string &key, const std::string &other) { return key.empty() ? other : key; };
    ITranslationService &texts = *Services::Translation();
    titleText->SetText(texts.Translate(keyOr(variant ? variant->TitleTextKey : "", defaultTitleTextKey)));
    // Translated first, because the finished text, not its key, goes into the placeholder of the
    // body text.
    const std::string intro = texts.Translate(keyOr(variant ? variant->IntroTextKey : "", defaultIntroTextKey));
    bodyText->SetText(texts.Translate(bodyTextKey, intro));
    RegisterAtlases(variant ? themeData : nullptr);
}

void CollectionTimePopupThemeBinder::RegisterAtlases(const CollectionTimeThemeData *themeData) const {
    const ServiceRef<ISpriteService> sprites;
    if (!sprites)
        return;
    if (themeData && themeData->SpriteAtlas)
        sprites->RegisterSpriteAtlas(*themeData->SpriteAtlas);
    if (!defaultSpriteAtlas.IsEmpty())
        sprites->LoadAndRegisterSpriteAtlas(defaultSpriteAtlas);
}

void CollectionTimePopupThemeBinder::Describe(TypeDescription<CollectionTimePopupThemeBinder> type) {
    using Self = CollectionTimePopupThemeBinder;
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::defaultSpriteAtlas, &Self::blockImage, &Self::bannerImage, &Self::characterImage,
                &Self::defaultTitleTextKey, &Self::titleText, &Self::defaultIntroTextKey, &Self::bodyTextKey,
                &Self::bodyText>();
}
DESCRIBED_TYPE(CollectionTimePopupThemeBinder, "Tarrowby.CollectionTimePopupThemeBinder")

}
