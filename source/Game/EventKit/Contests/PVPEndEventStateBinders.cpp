/*
 * Fills the labels of two kinds of end popup with the player's final place. Both get the rank from
 * OwnRankIn and turn it into words with PlaceText and into a short medal text with MedalText. A
 * rank of 0 stands for "no place known" throughout and leads to a waiting text and a "?". One
 * binder writes its labels during Setup, the other keeps the rank until Bind.
 */
#include "Game/EventKit/Pvp/BasicPVPModel.h"
#include "Game/EventKit/Pvp/PVPComponents.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

// What the popups say at the end of a competition.
namespace Tarrowby {

using namespace Norvex;

// Returns the player's final place. 0 if he has none, or if the servers haven't told it yet.
static int32_t OwnRankIn(IEventModel *model) {
    auto *competition = dynamic_cast<BasicPVPModel *>(model);
    // The local row may hold a rank before the standing is final, so that rank is only read once
    // the competition has settled.
    const bool isSettled = competition && competition->HasFinalStanding();
    const IBasicPVPModel::ItemData *row = isSettled ? competition->LocalItem() : nullptr;
    return row ? row->curData.rank : 0;
}

// The text is a translation key, and the rank is passed as its argument. Any rank below 1 gives
// the waiting text instead.
static std::string PlaceText(int32_t rank, const std::string &text) {
    return rank > 0 ? Services::Translation()->Translate(text, rank)
                    : Services::Translation()->Translate("race_over_waits");
}
// The text is a format, not a key: "{0}" gives "3" for rank 3, and "No. {0}" would give "No. 3".
static std::string MedalText(int32_t rank, const std::string &text = "{0}") {
    return rank > 0 ? Format(text, rank) : "?";
}

// Shows a text such as "You came third".
class DefaultPVPEndEventStateBinder final : public PVPPopupComponent {
public:
    void Setup(IEventModel *const &model) override {
        PVPPopupComponent::Setup(model);
        const int32_t rank = OwnRankIn(model);
        if (rankText)
            rankText->SetText(MedalText(rank));
        // With no key set, the label keeps the text it already has, even while the place is
        // unknown.
        if (bodyText && !bodyString.empty())
            bodyText->SetText(PlaceText(rank, bodyString));
    }
    static void Describe(TypeDescription<DefaultPVPEndEventStateBinder> type) {
        using Self = DefaultPVPEndEventStateBinder;
        type.Base<PVPPopupComponent>().Fields<&Self::rankText, &Self::bodyText, &Self::bodyString>();
    }

private:
    Ref<Label> rankText;
    Ref<Label> bodyText;
    std::string bodyString;
};
DESCRIBED_TYPE(DefaultPVPEndEventStateBinder, "Tarrowby.DefaultPVPEndEventStateBinder")

// Shows the player's final place in a popup with two layouts, each of which has its own labels for this.
class RainbowChallengePVPEndEventStateBinder final : public PVPPopupComponent {
public:
    void Setup(IEventModel *const &model) override {
        PVPPopupComponent::Setup(model);
        // Only stored here; Bind writes it to the labels of both layouts. So Setup has to run
        // before Bind.
        rank = OwnRankIn(model);
    }
    void Bind() override {
        for (const Ref<Label> &field : descriptionTextFields)
            field->SetText(PlaceText(rank, descriptionTextKey));
        for (const Ref<Label> &field : medalTextFields)
            field->SetText(MedalText(rank, medalText));
    }
    // Forgets the place, so that a Bind without a new Setup shows the waiting text and not the
    // place from an earlier event.
    void Clear() override { rank = 0; }

    static void Describe(TypeDescription<RainbowChallengePVPEndEventStateBinder> type) {
        using Self = RainbowChallengePVPEndEventStateBinder;
        type.Base<PVPPopupComponent>()
            .Fields<&Self::descriptionTextKey, &Self::descriptionTextFields, &Self::medalText,
                    &Self::medalTextFields>();
    }

private:
    std::string descriptionTextKey;
    std::vector<Ref<Label>> descriptionTextFields;
    // By default the medal shows the bare number.
    std::string medalText = "{0}";
    std::vector<Ref<Label>> medalTextFields;
    int32_t rank = 0;
};
DESCRIBED_TYPE(RainbowChallengePVPEndEventStateBinder, "Tarrowby.RainbowChallengePVPEndEventStateBinder")

}
