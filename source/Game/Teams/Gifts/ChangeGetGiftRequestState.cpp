/*
 * Builds the debug choice whose answer SelectedState returns as a filter.
 */
#include "Game/Teams/Gifts/ChangeGetGiftRequestState.h"

namespace Tarrowby {

void ChangeGetGiftRequestState::BindOrGenerateUI(DebugForm &page) {
    using States = GiftRequestState::Type;
    // Building the page puts the choice back to "redeemed".
    current = States::REDEEMED;
    const std::vector<std::string> states{std::string(States::ALL), std::string(States::ACTIVE),
                                          std::string(States::COMPLETED), std::string(States::REDEEMED)};
    // An empty filter is shown as "all", and choosing "all" stores an empty one again.
    page.Choice(
        "Gift requests", states, [this] { return current.empty() ? std::string(States::ALL) : current; },
        [this](const std::string &state) { current = state == States::ALL ? "" : state; }, {.name = "requestState"});
}
DESCRIBED_TYPE(ChangeGetGiftRequestState, "Tarrowby.ChangeGetGiftRequestState")

}
