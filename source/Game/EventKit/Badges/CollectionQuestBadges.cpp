/*
 * Puts the sprite of a collection event's piece on a badge, and works out the count for quests.
 * The sprite is requested during Initialize and handed to ShowBlockSprite, while GetCount supplies
 * the numbers to the counting base class.
 */
#include "Game/EventKit/Badges/CollectionQuestBadges.h"

#include "Game/Levels/LevelDataPayload.h"
#include "Game/UI/Sprites/BlockSpriteUtility.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using Norvex::IQuestModel;

void DefaultCollectionQuestBadge::Initialize() {
    BaseEventBadge::Initialize();
    InitializeBlockSprite();
}

void DefaultCollectionQuestBadge::InitializeBlockSprite() {
    if (const IBaseCollectionEvent *event = Collection())
        BlockSpriteUtility::GetSpriteByBlock(Norvex::ServiceRef<ILevelDataPayload>()->DefaultBoardDefinition(),
                                             event->ObjectType(), event->Variant(),
                                             Delegate(this, &DefaultCollectionQuestBadge::ShowBlockSprite));
}

void DefaultCollectionQuestBadge::ShowBlockSprite(Sprite *sprite) {
    if (!sprite)
        return;
    // The sprite is set before the image is activated, so the image doesn't appear without it.
    image->SetSprite(sprite);
    image->Host()->SetActive(true);
}

std::optional<EventBadgeCount> CountingCollectionQuestBadge::GetCount() const {
    const auto *quest = dynamic_cast<const IQuestModel *>(EventModel());
    const IBaseCollectionEvent *event = Collection();
    // The quest gives only a share, so the count is rounded from it: a progress of 0.34 with an
    // amount of 10 gives "3/10", while the bar is filled to 0.34.
    return quest && event ? std::optional(EventBadgeCount::OfProgress(quest->Progress(), event->Amount()))
                          : std::nullopt;
}

void DefaultCollectionQuestBadge::Describe(TypeDescription<DefaultCollectionQuestBadge> type) {
    type.Base<BaseEventBadge>().Fields<&DefaultCollectionQuestBadge::image>();
}
DESCRIBED_TYPE(DefaultCollectionQuestBadge, "Tarrowby.DefaultCollectionQuestBadge")

}
