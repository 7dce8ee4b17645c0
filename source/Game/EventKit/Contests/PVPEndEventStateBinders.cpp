#include "Game/EventKit/Pvp/BasicPVPModel.h"
#include "Game/EventKit/Pvp/PVPComponents.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

// What the popups say at the end of a competition.
namespace Tarrowby {

using namespace Norvex;

// 0 for none.
static int32_t OwnRankIn(IEventModel *model) {
    auto *competition = dynamic_cast<BasicPVPModel *>(model);
    const IBasicPVPModel::ItemData *row = competition ? competition->LocalItem() : nullptr;
    return row ? row->curData.rank : 0;
}

// "You came third".
class DefaultPVPEndEventStateBinder final : public PVPPopupComponent {
public:
    void Setup(IEventModel *const &model) override {
        PVPPopupComponent::Setup(model);
        const int32_t rank = OwnRankIn(model);
        if (rank == 0)
            return;
        if (rankText)
            rankText->SetText(ToText(rank));
        if (bodyText && !bodyString.empty())
            bodyText->SetText(Services::Translation()->Translate(bodyString, rank));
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

// The same where each layout of the popup has its own texts.
class RainbowChallengePVPEndEventStateBinder final : public PVPPopupComponent {
public:
    void Setup(IEventModel *const &model) override {
        PVPPopupComponent::Setup(model);
        if (const int32_t found = OwnRankIn(model))
            rank = found;
    }
    void Bind() override {
        for (const Ref<Label> &field : descriptionTextFields)
            field->SetText(Services::Translation()->Translate(descriptionTextKey, rank));
        for (const Ref<Label> &field : medalTextFields)
            field->SetText(Format(medalText, rank));
    }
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
    std::string medalText = "{0}";
    std::vector<Ref<Label>> medalTextFields;
    int32_t rank = 0;
};
DESCRIBED_TYPE(RainbowChallengePVPEndEventStateBinder, "Tarrowby.RainbowChallengePVPEndEventStateBinder")

}
