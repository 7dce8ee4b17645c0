/*
 * Draws a badge with the number of items won for the pass and a picture from the season's theme.
 * Refresh writes the count at once, while the picture arrives through Wear when the theme service
 * calls back. Without a pass model, Refresh changes nothing.
 */
#include "Game/EventKit/Badges/EventProgressBadges.h"
#include "Game/LiveEvents/IslandPass/IBattlePassMainQuestModel.h"
#include "Game/Themes/IThemeService.h"
#include "Game/Themes/StoreThemeData.h"
#include "Game/Themes/ThemedImage.h"

#include "Engine/Services/Services.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Shows the items that a win brings for the pass, with the season's picture.
class BattlePassProgressBadge final : public BaseQuestProgressBadge {
public:
    void Refresh() override {
        const auto *pass = ModelAs<IBattlePassMainQuestModel>();
        if (!pass)
            return;
        if (tokenCountText)
            tokenCountText->SetText(ToText(pass->BadgeTokenCount()));
        if (const Norvex::ServiceRef<IThemeService> themes; themes)
            themes->LoadThemeDataContainer(Delegate(this, &BattlePassProgressBadge::Wear));
    }

    static void Describe(TypeDescription<BattlePassProgressBadge> type) {
        type.Base<BaseQuestProgressBadge>()
            .Fields<&BattlePassProgressBadge::tokenCountText, &BattlePassProgressBadge::image>();
    }

private:
    // A missing theme or badge sprite binds null, so an earlier season's picture isn't left bound.
    void Wear(PastryPassThemeData *theme) { image.BindSprite(theme ? theme->badgeSprite.Get() : nullptr); }

    Ref<Label> tokenCountText;
    ThemedImage image;
};
DESCRIBED_TYPE(BattlePassProgressBadge, "Tarrowby.BattlePassProgressBadge")

}
