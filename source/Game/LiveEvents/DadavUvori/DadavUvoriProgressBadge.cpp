/*
 * Shows the doughnut in two steps: Refresh picks a sprite by task or duel and starts loading it,
 * and OnDonutLoaded puts it into the image and then asks for the season's theme. The image stays
 * invisible until the sprite has arrived.
 */
#include "Game/EventKit/Badges/EventProgressBadges.h"
#include "Game/LiveEvents/DadavUvori/IDadavUvoriQuestModel.h"
#include "Game/Themes/EventThemeData.h"
#include "Game/Themes/ThemedImage.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Shows the player's doughnut in the race. It depends on the task and the season, but is always the same in a duel.
class DadavUvoriProgressBadge final : public BaseQuestProgressBadge {
public:
    void Refresh() override {
        auto *race = ModelAs<IDadavUvoriQuestModel>();
        if (!race)
            return;
        // Made transparent so that the old doughnut isn't seen while the new one loads.
        // OnDonutLoaded makes it opaque again.
        donutImage->SetColor(Color::White.WithAlpha(0));
        const WeakReference donut =
            race->DonutDuelEnabled() ? donutDuelSpriteGuid : race->GetDataFromTaskIndex(donutRepaintSpriteGuids);
        Norvex::Services::Asset()->Load<Sprite>(donut)->WithValue(
            Delegate(this, &DadavUvoriProgressBadge::OnDonutLoaded));
    }

    static void Describe(TypeDescription<DadavUvoriProgressBadge> type) {
        type.Base<BaseQuestProgressBadge>()
            .Fields<&DadavUvoriProgressBadge::donutImage, &DadavUvoriProgressBadge::donutDuelSpriteGuid,
                    &DadavUvoriProgressBadge::donutRepaintSpriteGuids, &DadavUvoriProgressBadge::themedDonutImage>();
    }

private:
    // If loading fails, the sprite is null and the image stays transparent.
    void OnDonutLoaded(const Ref<Sprite> &sprite) {
        if (!sprite)
            return;
        donutImage->SetSprite(sprite.Get());
        donutImage->SetColor(Color::White);
        // The theme is bound only now, since a plain sprite that arrived later would replace the
        // themed one. A duel has no theme, so its doughnut stays as loaded.
        if (auto *race = ModelAs<IDadavUvoriQuestModel>(); race && !race->DonutDuelEnabled())
            race->BindThemeData(Delegate(this, &DadavUvoriProgressBadge::Wear));
    }
    void Wear(DadavUvoriThemeData *theme) {
        // The race is looked up again here, because it may have ended since the theme was asked
        // for.
        if (const auto *race = ModelAs<IDadavUvoriQuestModel>(); race && theme)
            themedDonutImage.UpdateDefaultAndBind(race->GetDataFromTaskIndex(theme->donutSprites).Get(), false);
    }

    Ref<Image> donutImage;
    WeakReference donutDuelSpriteGuid;
    // One for each task.
    std::vector<WeakReference> donutRepaintSpriteGuids;
    ThemedImage themedDonutImage;
};
DESCRIBED_TYPE(DadavUvoriProgressBadge, "Tarrowby.DadavUvoriProgressBadge")

}
