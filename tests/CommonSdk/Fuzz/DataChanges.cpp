#include "CommonSdk/Data/Overlay.h"
#include "Trees.h"

using namespace Kelvane::CommonSdk;

namespace {

// Invalid input may cause an Error, but nothing worse.
template <typename F>
void Allow(F change) {
    try {
        change();
    } catch (const Error &) {
    }
}

}

// Checks that the overlay made from two trees turns the first exactly into the second, and that equal trees have no
// changes. Invalid overlays and deltas may only cause an Error.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t *data, size_t size) {
    FuzzedBytes bytes(data, size);
    const Dictionary from = TakeTree(bytes).AsDictionary();
    const Dictionary to = TakeTree(bytes).AsDictionary();
    const List delta{List{TakeText(bytes), TakeTree(bytes, 1)}, List{TakeText(bytes) + "<<", 1}, List{TakeText(bytes)}};

    Expect(Value(OverlayUtils::Apply(from, OverlayUtils::ConstructOverlay(from, to), true)) == Value(to));
    Expect(Data::GetDelta(from, Data::Clone(from)).IsEmpty());
    Expect(OverlayUtils::ConstructOverlay(from, Data::Clone(from)).IsEmpty());
    Allow([&] { Data::ApplyDelta(from, Data::GetDelta(from, to)); });
    Allow([&] { Data::ApplyDelta(from, delta); });
    Allow([&] { OverlayUtils::Apply(from, to); });
    return 0;
}
