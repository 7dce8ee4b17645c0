/*
 * A badge that behaves just as the default collection badge, but is described under its own type
 * name.
 */
#include "Game/EventKit/Badges/CollectionQuestBadges.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

class SweetRacePVPBadge final : public DefaultCollectionQuestBadge {
public:
    static void Describe(TypeDescription<SweetRacePVPBadge> type) { type.Base<DefaultCollectionQuestBadge>(); }
};
DESCRIBED_TYPE(SweetRacePVPBadge, "Tarrowby.SweetRacePVPBadge")

}
