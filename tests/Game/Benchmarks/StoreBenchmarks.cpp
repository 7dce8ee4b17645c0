#include "Game/Benchmarks/RunningGame.h"

#include "Engine/Services/Services.h"
#include "Engine/Store/IPendingPurchases.h"
#include "Engine/Store/PurchaseRewardFulfiller.h"
#include "Engine/Store/StoreItem.h"
#include "Foundation/Format.h"

#include <benchmark/benchmark.h>

namespace Tarrowby {

namespace {

// Measures the two times that a purchase waits for the disk: before the store is asked, and before the paid purchase is
// consumed.
void WritingAPurchase(benchmark::State &state) {
    const RunningGame running;
    auto &pending = *Norvex::Services::Container().Resolve<Norvex::IPendingPurchases>();
    auto &granted = *Norvex::Services::Container().Resolve<Norvex::IGrantedPurchases>();
    const bool isPaid = state.range(0);
    int64_t number = 0;
    for (auto _ : state) {
        const std::string id = Format("{0}", ++number);
        if (isPaid)
            granted.Add(id);
        else
            pending.Add(id, std::make_shared<Norvex::StoreItem>());
        if (!(isPaid ? granted.Write() : pending.Write()))
            state.SkipWithError("Not written");
    }
}
BENCHMARK(WritingAPurchase)->ArgName("paid")->Arg(0)->Arg(1)->Iterations(100)->Unit(benchmark::kMillisecond);

}

}
