#include "Game/Welcome/WelcomeFeaturedEvent.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The banner of this event on the welcome screen. The base class does everything.
class WelcomeFeaturedZozivAdUvuvire final : public WelcomeFeaturedEventQuestComponentBinder {
public:
    static void Describe(TypeDescription<WelcomeFeaturedZozivAdUvuvire> type) {
        type.Base<WelcomeFeaturedEventQuestComponentBinder>();
    }
};
DESCRIBED_TYPE(WelcomeFeaturedZozivAdUvuvire, "Tarrowby.WelcomeFeaturedZozivAdUvuvire")

}
