#pragma once

#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

namespace Tarrowby {

// How far a request for a gift can have come.
struct GiftRequestState {
    static constexpr int32_t all = 0;
    static constexpr int32_t active = 100;
    static constexpr int32_t completed = 101;
    static constexpr int32_t redeemed = 102;

    // As the service is asked for them.
    struct Type {
        static constexpr std::string_view ALL = "all";
        static constexpr std::string_view ACTIVE = "active";
        static constexpr std::string_view COMPLETED = "completed";
        static constexpr std::string_view REDEEMED = "redeemed";
    };
};

// Chooses which requests are asked for.
class ChangeGetGiftRequestState final : public AbstractCanvasTool {
public:
    // Empty for all.
    const std::string &SelectedState() const { return current; }

    void BindOrGenerateUI(DebugForm &page) override;

    static void Describe(TypeDescription<ChangeGetGiftRequestState> type) { type.Base<AbstractCanvasTool>(); }

private:
    std::string current;
};

}
