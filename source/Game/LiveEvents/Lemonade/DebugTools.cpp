/*
 * Builds a debug panel for the first RiraQuestModel on the page: its state, buttons to buy and
 * reset, and a field for its expiry time. The checks fetch the sale anew at each call, since it
 * may be gone while the panel is open.
 */
#include "Game/LiveEvents/Lemonade/RiraQuestModel.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/LiveEvents/Quests/QuestStateController.h"

namespace Tarrowby {

static constexpr std::string_view expiresAt = "expiresAt";

static bool IsExpired(const RiraQuestModel &sale) { return sale.TimeLeft() < 1; }

static Dictionary VariablesOf(const RiraQuestModel &sale) {
    return DictionaryAt(sale.StateObject(), RiraQuestModel::VARS_PATH);
}

CANVAS_TOOL(RiraDebugWidget) {
    using Sale = RiraQuestModel;
    const auto sale = page.First<Sale>();
    // Buying and editing need an active sale with time left. Reset below needs only a sale that
    // exists, so it also works after expiry.
    const auto isOpen = [sale] { return sale.Get() && !IsExpired(*sale.Get()) && sale.Get()->IsActive(); };
    page.Text([sale] {
        const Sale *const now = sale.Get();
        return !now || IsExpired(*now) ? "Expired" : Norvex::QuestStateChangeRules::QuestStateToString(now->State());
    });
    sale.Button("Buy", &Sale::CompleteQuest, {.usable = isOpen, .then = AfterEdit::Refresh});
    sale.Button("Reset", &Sale::ResetQuest,
                {.usable = [sale] { return sale.Get() != nullptr; }, .then = AfterEdit::Refresh});
    const auto read = [](const Sale &now) {
        const std::optional<int64_t> time = Lenient<int64_t>(VariablesOf(now), expiresAt);
        return time ? ToText(*time) : "N/A";
    };
    const auto write = [](const Sale &now, const std::string &text) {
        const Dictionary variables = VariablesOf(now);
        const std::optional<double> time = TryParse<double>(text);
        // Text that isn't a number, or a sale without variables, changes nothing and returns
        // false. A fraction is cut off: 1500.9 is stored as 1500.
        const bool isTaken = variables && time;
        if (isTaken)
            variables.Set(expiresAt, int64_t(*time));
        return isTaken;
    };
    sale.Field("Expires at (Unix milliseconds)", read, write, {.usable = isOpen});
}

}
