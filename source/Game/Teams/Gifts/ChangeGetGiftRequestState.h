#pragma once

#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

namespace Tarrowby {

struct GiftRequestState {
    static constexpr int32_t all = 0;
    static constexpr int32_t active = 100;
    static constexpr int32_t completed = 101;
    static constexpr int32_t redeemed = 102;

    // The names of the states in requests to the service.
    struct Type {
        static constexpr std::string_view ALL = "all";
        static constexpr std::string_view ACTIVE = "active";
        static constexpr std::string_view COMPLETED = "completed";
        static constexpr std::string_view REDEEMED = "redeemed";
    };
};

// For testers: chooses which gift requests are fetched.
class ChangeGetGiftRequestState final : public AbstractCanvasTool {
public:
    // The state of the requests to fetch; empty for all requests.
    const std::string &SelectedState() const { return current; }

    void BindOrGenerateUI(DebugForm &page) override;

    static void Describe(TypeDescription<ChangeGetGiftRequestState> type) { type.Base<AbstractCanvasTool>(); }

private:
    std::string current;
};

}
