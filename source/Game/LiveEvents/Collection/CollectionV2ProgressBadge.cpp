#include "Game/EventKit/Badges/CollectionProgressBadges.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The pieces of this level: beside the board, and where the player may lose them.
class CollectionV2ProgressBadge final : public DefaultCollectionProgressBadge {
public:
    using DefaultCollectionProgressBadge::CanShow;
    bool CanShow(Norvex::IEventModel &model, int32_t context) override {
        return (context == ProgressBadgeContext::DESPERATE_BUY || context == ProgressBadgeContext::COLLECTION_SHELF) &&
               DefaultCollectionProgressBadge::CanShow(model, context);
    }

    static void Describe(TypeDescription<CollectionV2ProgressBadge> type) {
        type.Base<DefaultCollectionProgressBadge>();
    }
};
DESCRIBED_TYPE(CollectionV2ProgressBadge, "Tarrowby.CollectionV2ProgressBadge")

}
