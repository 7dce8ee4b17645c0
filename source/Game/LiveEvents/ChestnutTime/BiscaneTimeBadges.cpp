/*
 * Gives two event badges the block sprite of the current theme, and falls back to their base
 * class's sprite when the theme has none. Each badge asks the theme service for the theme data and
 * decides in OnThemeDataLoaded which sprite to show. The quest badge also loads again when the
 * theme changes, and opens the event's info when tapped.
 */
#include "Game/EventKit/Badges/CollectionProgressBadges.h"
#include "Game/EventKit/Badges/CollectionQuestBadges.h"
#include "Game/EventKit/Flow/EventInfoUIFlows.h"
#include "Game/Flow/IGameController.h"
#include "Game/Themes/EventThemeData.h"
#include "Game/Themes/IThemeService.h"
#include "Game/UI/Sprites/ISpriteService.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"

namespace Tarrowby {

using namespace Norvex;

// Returns the theme's picture of the piece, or null. Also registers the theme's sprite atlas.
static Sprite *TakeBlockSprite(CollectionTimeThemeData *theme, const IBaseCollectionEvent &event) {
    Sprite *sprite = theme ? theme->GetBlockSprite(event.Variant()) : nullptr;
    const ServiceRef<ISpriteService> sprites;
    // The atlas is registered only when a sprite was found, but the sprite is returned even if
    // there is no atlas or no sprite service.
    if (sprite && theme->SpriteAtlas && sprites)
        sprites->RegisterSpriteAtlas(*theme->SpriteAtlas);
    return sprite;
}

// Shows the event's piece in the season's look.
class BiscaneTimeQuestBadge final : public CountingCollectionQuestBadge {
public:
    // Called by a tap. Opens the event's info.
    void Show() override {
        // Without a model or an info flow the tap does nothing, and the game's state stays as it
        // is.
        auto *info = EventModel() ? EventModel()->GetComponent<DefaultEventInfoUIFlow>() : nullptr;
        if (!info)
            return;
        // The flow gets its model before it begins.
        info->SetEventModel(EventModel());
        ServiceRef<IGameController>()->StateAnimator().SetTrigger(GameControllerState::MAP_EVENT_BADGE);
        info->Begin(Delegate(this, &BiscaneTimeQuestBadge::OnUIFlowComplete));
    }

    static void Describe(TypeDescription<BiscaneTimeQuestBadge> type) { type.Base<CountingCollectionQuestBadge>(); }

protected:
    void OnCreated() override {
        CountingCollectionQuestBadge::OnCreated();
        if (themeService)
            themeService->OnThemeDataChanged.Add({this, [this](bool) {
                                                      // A change before the first InitializeBlockSprite is
                                                      // ignored, since that call will load the theme
                                                      // anyway.
                                                      if (initializedBlockSprite)
                                                          InitializeBlockSprite();
                                                  }});
    }
    void InitializeBlockSprite() override {
        initializedBlockSprite = true;
        // Without the service, the null theme leads through TakeBlockSprite to the base class's
        // sprite.
        if (themeService)
            themeService->LoadThemeDataContainer(Delegate(this, &BiscaneTimeQuestBadge::OnThemeDataLoaded));
        else
            OnThemeDataLoaded(nullptr);
    }

private:
    void OnThemeDataLoaded(CollectionTimeThemeData *theme) {
        const auto *event = dynamic_cast<const ICollectionEvent *>(EventModel());
        // The fallback names the base class explicitly. A plain InitializeBlockSprite would be the
        // override above, which would request the theme again and come back here without end.
        if (Sprite *sprite = event ? TakeBlockSprite(theme, *event) : nullptr)
            ShowBlockSprite(sprite);
        else
            CountingCollectionQuestBadge::InitializeBlockSprite();
    }

    ServiceRef<IThemeService> themeService;
    bool initializedBlockSprite = false;
};

class BiscaneTimeProgressBadge final : public DefaultCollectionProgressBadge {
public:
    static void Describe(TypeDescription<BiscaneTimeProgressBadge> type) {
        type.Base<DefaultCollectionProgressBadge>();
    }

protected:
    void LoadBlockSprite(const IBaseCollectionEvent &event) override {
        const ServiceRef<IThemeService> themes;
        if (themes)
            themes->LoadThemeDataContainer(Delegate(this, &BiscaneTimeProgressBadge::OnThemeDataLoaded));
        else
            DefaultCollectionProgressBadge::LoadBlockSprite(event);
    }

private:
    void OnThemeDataLoaded(CollectionTimeThemeData *theme) {
        const auto *event = ModelAs<ICollectionEvent>();
        // Unlike the quest badge, this one shows nothing new without an event, because the base
        // class's LoadBlockSprite needs one.
        if (!event)
            return;
        if (Sprite *sprite = TakeBlockSprite(theme, *event))
            ShowBlockSprite(sprite);
        else
            DefaultCollectionProgressBadge::LoadBlockSprite(*event);
    }
};

DESCRIBED_TYPE(BiscaneTimeQuestBadge, "Tarrowby.BiscaneTimeQuestBadge")
DESCRIBED_TYPE(BiscaneTimeProgressBadge, "Tarrowby.BiscaneTimeProgressBadge")

}
