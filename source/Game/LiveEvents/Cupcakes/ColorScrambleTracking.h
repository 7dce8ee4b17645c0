/*
 * Declares the analytics component of the event, whose Track methods and GetData share one stored
 * set of details.
 */
#pragma once

#include "Game/EventKit/Gem/GemTrackingComponent.h"

namespace Tarrowby {

class ColorScrambleGemModel;

// Reports the Cupcake Window to analytics.
class ColorScrambleTracking final : public GemTrackingComponent {
public:
    std::string GetEventId(Norvex::IEventModel &model) const override;
    std::string GetSubEventId(Norvex::IEventModel &model) const override;
    // In whole percent, derived from the two quantities below; 0 if either is missing.
    int32_t GetCompletionRate(Norvex::IEventModel &model) const override;
    int32_t GetRequiredQuantity(Norvex::IEventModel &model) const override;
    // Empty for a model of another type, unlike the required quantity, which is then 0.
    std::optional<int32_t> GetCurrentQuantity(Norvex::IEventModel &model) const override;

    void TrackTokensEarned(ColorScrambleGemModel &model, int32_t tokens, bool firstWinMultActive);
    // Must be called before the guess is added to PreviousGuesses.
    void TrackGuessSubmitted(ColorScrambleGemModel &model, int32_t correctColors);

    static void Describe(TypeDescription<ColorScrambleTracking> type);

protected:
    std::optional<Details> GetStartData(Norvex::IEventModel &model) const override;
    // Ignores the model and is empty until the first Track call.
    std::optional<Details> GetData(Norvex::IEventModel &) const override { return dataDict; }

private:
    void Tell(ColorScrambleGemModel &model, Details details);

    // Replaced as a whole by Tell, so no key of an earlier action remains.
    Details dataDict;
};

}
