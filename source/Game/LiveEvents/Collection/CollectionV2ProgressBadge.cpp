#include "Game/EventKit/Badges/CollectionProgressBadges.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Shows the pieces gathered in this level, beside the board and when the player is out of moves and may lose them.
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
