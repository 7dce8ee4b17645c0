/*
 * Queues a separate popup at the end for players who never started the quest, and leaves the other
 * cases to the standard queue.
 */
#include "Game/EventKit/Flow/EventUIFlow.h"
#include "Game/LiveEvents/DadavUvori/IDadavUvoriQuestModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

class DadavUvoriStandardizedUIFlow final : public StandardizedPopupUiFlow {
public:
    static void Describe(TypeDescription<DadavUvoriStandardizedUIFlow> type) {
        type.Base<StandardizedPopupUiFlow>().Fields<&DadavUvoriStandardizedUIFlow::endPopupConfigNotOptedIn>();
    }

private:
    void CreateQueue() override {
        const auto model = ModelAs<IDadavUvoriQuestModel>();
        // The model is tested first because Started is called through it. Without one, the base
        // queue is built.
        if (model && PlayerFacingState() == PlayerFacingStates::END && !model->Started())
            EnqueueCopyOf(endPopupConfigNotOptedIn);
        else
            StandardizedPopupUiFlow::CreateQueue();
    }

    PopupTemplate endPopupConfigNotOptedIn;
};
DESCRIBED_TYPE(DadavUvoriStandardizedUIFlow, "Tarrowby.DadavUvoriStandardizedUIFlow")

}
