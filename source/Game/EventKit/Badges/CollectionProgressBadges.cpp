/*
 * Shows a collection event's count and the picture of its piece. Initialize lets the base class
 * store the model and draw the count first, then requests the sprite, which arrives through
 * ShowBlockSprite. For a model that isn't a collection event, both steps do nothing.
 */
#include "Game/EventKit/Badges/CollectionProgressBadges.h"

#include "Game/Levels/LevelDataPayload.h"
#include "Game/UI/Sprites/BlockSpriteUtility.h"
#include "MatchGame/Levels/IBoardStatsCollector.h"

#include "Engine/Services/Services.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

void DefaultCollectionProgressBadge::Initialize(IEventModel &model, int32_t context) {
    // Must come first, since ModelAs relies on the model stored there. It also calls Refresh, so
    // the count is set before the sprite is requested.
    BaseEventProgressBadge::Initialize(model, context);
    if (const auto *event = ModelAs<IBaseCollectionEvent>())
        LoadBlockSprite(*event);
}

void DefaultCollectionProgressBadge::Refresh() {
    const auto *event = ModelAs<IBaseCollectionEvent>();
    if (!event)
        return;
    const int32_t count = event->GetCount(Context() == ProgressBadgeContext::ACHIEVEMENTS);
    progressCountText->SetText(ToText(count));
    // With a count of 0 the badge is hidden on the collection shelf but stays visible in other
    // contexts. A later Refresh with a count of 1 brings it back.
    Host()->SetActive(count > 0 || Context() != ProgressBadgeContext::COLLECTION_SHELF);
}

void DefaultCollectionProgressBadge::LoadBlockSprite(const IBaseCollectionEvent &event) {
    BlockSpriteUtility::GetThemedSpriteByBlock(ServiceRef<ILevelDataPayload>()->DefaultBoardDefinition(),
                                               event.ObjectType(), event.Variant(),
                                               Delegate(this, &DefaultCollectionProgressBadge::ShowBlockSprite));
}

void DefaultCollectionProgressBadge::ShowBlockSprite(Sprite *sprite) {
    for (const Ref<Image> &image : {blockImage1, blockImage2})
        if (image && sprite)
            image->SetSprite(sprite);
}

// Besides the base class's conditions, at least one matching piece must have been collected on the
// board; with 0 there is nothing to lose. It tests the model passed in, not the badge's own.
bool DefaultCollectionProgressBadge::CanShowLoseProgress(IEventModel &model) {
    const auto *event = dynamic_cast<const IBaseCollectionEvent *>(&model);
    const ServiceRef<MatchGame::IBoardStatsCollector> collected;
    return event && collected && collected->GetBlocksCollectedByName(event->ObjectType(), event->Variant()) > 0 &&
           BaseEventProgressBadge::CanShowLoseProgress(model);
}

void DefaultCollectionProgressBadge::Describe(TypeDescription<DefaultCollectionProgressBadge> type) {
    using Self = DefaultCollectionProgressBadge;
    type.Base<BaseEventProgressBadge>().Fields<&Self::progressCountText, &Self::blockImage1, &Self::blockImage2>();
}
DESCRIBED_TYPE(DefaultCollectionProgressBadge, "Tarrowby.DefaultCollectionProgressBadge")

}
