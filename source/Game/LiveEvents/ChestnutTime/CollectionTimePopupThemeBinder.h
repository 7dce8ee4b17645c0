#pragma once

#include "Game/EventKit/Quests/IQuestForPieces.h"
#include "Game/Themes/EventThemeData.h"
#include "Game/Themes/ThemeBinder.h"
#include "Game/Themes/ThemedImage.h"

#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Gives the popup of a collection event the current theme's pictures and texts.
class CollectionTimePopupThemeBinder final : public AbstractThemeBinder<CollectionTimeThemeData> {
public:
    // Must be called before the popup is bound.
    void SetQuestModel(IQuestForPieces *model) { questModel = model; }

    static void Describe(TypeDescription<CollectionTimePopupThemeBinder> type);

protected:
    void BindThemeData(CollectionTimeThemeData *themeData) override;

private:
    void RegisterAtlases(const CollectionTimeThemeData *themeData) const;

    WeakReference defaultSpriteAtlas;
    Ref<Image> blockImage;
    ThemedImage bannerImage;
    ThemedImage characterImage;
    std::string defaultTitleTextKey;
    Ref<Label> titleText;
    std::string defaultIntroTextKey;
    // The key of a text with a placeholder, into which the event's introduction is put.
    std::string bodyTextKey;
    Ref<Label> bodyText;

    Ref<IQuestForPieces> questModel;
};

}
