/*
 * Turns the state of the event's model into analytics fields. The overrides answer the base class
 * from the model passed in, with a fallback where that model is of another type. The two Track
 * methods each describe one action as a set of details and give it to Tell, which stores the set
 * and has the base class report progress. GetData hands out the stored set, so it holds the
 * details of the latest action.
 */
#include "Game/LiveEvents/Cupcakes/ColorScrambleTracking.h"

#include "Game/LiveEvents/Cupcakes/ColorScrambleGemModel.h"

#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"

#include <cmath>

namespace Tarrowby {

using namespace Norvex;

static constexpr std::string_view actionKey = "action", currentPotsKey = "current_pots";

// Null for a model of another type, so each caller has to choose its own fallback.
static const ColorScrambleGemModel *AsColors(const IEventModel &model) {
    return dynamic_cast<const ColorScrambleGemModel *>(&model);
}

std::string ColorScrambleTracking::GetEventId(IEventModel &) const {
    return std::string(ColorScrambleGemModel::EVENT_NAME);
}
std::string ColorScrambleTracking::GetSubEventId(IEventModel &model) const {
    const auto *colors = AsColors(model);
    return colors ? colors->ThemeId() : GemTrackingComponent::GetSubEventId(model);
}
// Counts from one, while the stage index counts from zero: index 0 is reported as 1.
std::optional<int32_t> ColorScrambleTracking::GetCurrentQuantity(IEventModel &model) const {
    const auto *colors = AsColors(model);
    return colors ? std::optional(colors->CurrentStageIndex() + 1) : std::nullopt;
}
int32_t ColorScrambleTracking::GetRequiredQuantity(IEventModel &model) const {
    const auto *colors = AsColors(model);
    return colors ? colors->StageCount() : 0;
}
// Counts the current stage as done: on index 0 of 4 stages this gives 25, and on index 3 already
// 100. With 8 stages, index 0 gives 12.5, which becomes 12, and index 2 gives 37.5, which becomes
// 38. Zero stages give 0 instead of a division by zero.
int32_t ColorScrambleTracking::GetCompletionRate(IEventModel &model) const {
    const int32_t required = GetRequiredQuantity(model);
    const std::optional<int32_t> current = GetCurrentQuantity(model);
    // Halves are rounded to the even number.
    return required && current ? int32_t(std::lrint(float(*current) / float(required) * 100)) : 0;
}

std::optional<ColorScrambleTracking::Details> ColorScrambleTracking::GetStartData(IEventModel &model) const {
    const auto *colors = AsColors(model);
    if (!colors)
        return std::nullopt;
    // A time that isn't set becomes an empty text, so both keys are present in either case.
    const auto written = [](const auto &time) { return time ? ToText(*time, "O") : ""; };
    return Details{{"start_datetime", written(colors->GemUserEvent()->StartsAt)},
                   {"end_datetime", written(colors->GemUserEvent()->EndsAt)}};
}

// Reports the progress, even if it hasn't changed.
void ColorScrambleTracking::Tell(ColorScrambleGemModel &model, Details details) {
    // Must come before TrackProgress, since GetData reads this member.
    dataDict = std::move(details);
    ResetLastUpdateEvent();
    TrackProgress(model);
}

// The balance is read at the moment of the call, so the caller's order decides whether
// current_pots already includes the tokens just earned.
void ColorScrambleTracking::TrackTokensEarned(ColorScrambleGemModel &model, int32_t tokens, bool firstWinMultActive) {
    Tell(model, {{std::string(actionKey), "round_complete"},
                 {std::string(currentPotsKey), ToText(model.Tokens())},
                 {"pots_earned", ToText(tokens)},
                 {"first_win_multiplier", firstWinMultActive ? "1" : "0"}});
}

static std::string NamesOf(const std::vector<ColorScrambleGemColorId> &colors) {
    std::vector<std::string> names;
    std::ranges::transform(colors, std::back_inserter(names),
                           [](ColorScrambleGemColorId color) { return NameOf(color); });
    return "[" + Join(", ", names) + "]";
}

// With two earlier guesses the attempt is 3. The guess and the solution are also read from the
// model here, so both must still be in place.
void ColorScrambleTracking::TrackGuessSubmitted(ColorScrambleGemModel &model, int32_t correctColors) {
    Tell(model, {{std::string(actionKey), "shelf_complete"},
                 {std::string(currentPotsKey), ToText(model.Tokens())},
                 {"puzzle_length", ToText(model.CurrentPattern().size())},
                 {"attempt", ToText(model.PreviousGuesses().size() + 1)},
                 {"guess", NamesOf(model.CurrentGuessColors())},
                 {"solution", NamesOf(model.CurrentPattern())},
                 {"correct_pots", ToText(correctColors)},
                 {"distinct_pots", ToText(model.CurrentPatternUniqueColorCount())}});
}

void ColorScrambleTracking::Describe(TypeDescription<ColorScrambleTracking> type) { type.Base<GemTrackingComponent>(); }
DESCRIBED_TYPE(ColorScrambleTracking, "Tarrowby.ColorScrambleTracking")

}
