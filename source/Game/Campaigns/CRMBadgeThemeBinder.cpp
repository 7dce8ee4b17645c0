#include "Game/Themes/MapThemeData.h"
#include "Game/Themes/ThemeBinder.h"
#include "Game/Themes/ThemedImage.h"

#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Gives the badge of a campaign the look of the season.
class CRMBadgeThemeBinder final : public AbstractThemeBinder<CRMThemeData> {
public:
    static void Describe(TypeDescription<CRMBadgeThemeBinder> type) {
        type.Base<AbstractBindableComponent>()
            .Field<&CRMBadgeThemeBinder::themedImage>("ThemedImage")
            .Fields<&CRMBadgeThemeBinder::textContainer, &CRMBadgeThemeBinder::text>();
    }

private:
    void OnCreated() override {
        AbstractThemeBinder::OnCreated();
        defaultOutlineColor = text->OutlineColor();
        defaultTextY = textContainer->LocalPosition().y;
        // The screen binds its badges when it is shown. This one may appear later, so it binds itself.
        Bind();
    }
    void BindThemeData(CRMThemeData *themeData) override {
        themedImage.BindSprite(themeData ? themeData->CRMBadgeSprite.Get() : nullptr);
        text->SetOutlineColor(themeData ? themeData->TextOutlineColor : defaultOutlineColor);
        Vector3 place = textContainer->LocalPosition();
        place.y = themeData ? themeData->TextY : defaultTextY;
        textContainer->SetLocalPosition(place);
    }

    ThemedImage themedImage;
    Ref<Transform> textContainer;
    Ref<Label> text;
    Color defaultOutlineColor;
    float defaultTextY = 0;
};
DESCRIBED_TYPE(CRMBadgeThemeBinder, "Tarrowby.CRMBadgeThemeBinder")

}
