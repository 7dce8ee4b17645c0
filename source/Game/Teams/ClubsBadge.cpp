#include "Game/Map/Badges/AbstractBadge.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// The badge of the teams. It is never shown, since they have a page of their own beside the map.
class ClubsBadge final : public AbstractBadge {
public:
    void Show() override {}

    static void Describe(TypeDescription<ClubsBadge> type) { type.Base<AbstractBadge>(); }

protected:
    void OnCreated() override {
        AbstractBadge::OnCreated();
        Host()->SetActive(false);
    }
};
DESCRIBED_TYPE(ClubsBadge, "Tarrowby.ClubsBadge")

}
