#include "Game/EventKit/EventLookup.h"
#include "Game/LiveEvents/MarzipanPiggy/IPiggyBankQuestModel.h"

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// For labels beside the stars of a level, which tell how many coins they put into the bank. So far it only finds the
// bank, and the label keeps the text of its template.
class PiggyBankStarToCoinBinder final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override { bank = FindFirstActiveQuest<IPiggyBankQuestModel>(); }
    void Unbind() override {}

    static void Describe(TypeDescription<PiggyBankStarToCoinBinder> type) {
        using Self = PiggyBankStarToCoinBinder;
        type.Base<AbstractBindableComponent>().Fields<&Self::text, &Self::numOfStars, &Self::levelDifficulty>();
    }

private:
    Ref<Label> text;
    int32_t numOfStars = 0;
    int32_t levelDifficulty = 0;

    Ref<IPiggyBankQuestModel> bank;
};
DESCRIBED_TYPE(PiggyBankStarToCoinBinder, "Tarrowby.PiggyBankStarToCoinBinder")

}
