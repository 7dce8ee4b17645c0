/*
 * Answers the game's questions about the owner's age from a value that is shared for the whole
 * process. A manager takes that value over when it is constructed, so Share has to come before the
 * factory's create; afterwards only the two setters change what this manager answers. Both
 * questions are answered through SlowAnswers as "age", and neither uses its failure listener.
 */
#include "StandIns/Phone/OwnersAge.h"

#include "ComplianceSdk/AgeSignals.h"
#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "StandIns/Phone/SlowAnswers.h"

namespace StandIns {

using Kelvane::ComplianceSdk::AgeSignalsAccessResult;
using Kelvane::ComplianceSdk::AgeSignalsResult;
using Kelvane::ComplianceSdk::IAgeSignalsManager;
using Kelvane::ComplianceSdk::IAgeSignalsManagerFactory;
using Kelvane::ComplianceSdk::IFakeAgeSignalsManager;

static constinit ProcessWide<std::optional<int32_t>> sharedAge;

void OwnersAge::Share(std::optional<int32_t> years) { sharedAge.Get() = years; }

class AgeSignalsManager final : public IFakeAgeSignalsManager {
public:
    void requestAgeSignalsAccess(OnSuccessListener<AgeSignalsAccessResult> onSuccess, OnFailureListener) override {
        // The lambda takes a copy of the member, so a delayed answer tells the state at the time
        // of the question and doesn't need the manager any more.
        SlowAnswers::Send("age", [onSuccess, access = access] { onSuccess(access); });
    }
    void checkAgeSignals(OnSuccessListener<AgeSignalsResult> onSuccess, OnFailureListener) override {
        SlowAnswers::Send("age", [onSuccess, signals = signals] { onSuccess(signals); });
    }
    // A result isn't used up by one question: it holds until the next call of this setter.
    void setNextAgeSignalsAccessResult(const AgeSignalsAccessResult &result) override { access = result; }
    void setNextAgeSignalsResult(const AgeSignalsResult &result) override { signals = result; }

    static void Describe(TypeDescription<AgeSignalsManager> type) { type.Interface<IFakeAgeSignalsManager>(); }

private:
    // With a shared age of 30, this becomes StatusShared and ageLower below 30. With none, it is
    // StatusNotShared and ageLower stays empty.
    AgeSignalsAccessResult access{sharedAge.Get() ? AgeSignalsAccessResult::StatusShared
                                                  : AgeSignalsAccessResult::StatusNotShared};
    AgeSignalsResult signals{.ageLower = sharedAge.Get()};
};
DESCRIBED_TYPE(AgeSignalsManager, IFakeAgeSignalsManager::FakeAgeSignalsManagerClass)

class AgeSignalsManagerFactory final : public IAgeSignalsManagerFactory {
public:
    std::shared_ptr<IAgeSignalsManager> create() override { return std::make_shared<AgeSignalsManager>(); }

    static void Describe(TypeDescription<AgeSignalsManagerFactory> type) {
        type.Interface<IAgeSignalsManagerFactory>();
    }
};
DESCRIBED_TYPE(AgeSignalsManagerFactory, IAgeSignalsManagerFactory::AgeSignalsManagerFactoryClass)

}
