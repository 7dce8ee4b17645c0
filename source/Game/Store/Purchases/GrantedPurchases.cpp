/*
 * Remembers which purchases have been granted, so that a purchase id can be recognised when it
 * comes again. Add and Contains work on a list in the player's state, and Add doesn't write that
 * state out; Write does. The list is bounded, so an id is forgotten once enough newer ones have
 * followed.
 */
#include "Game/Player/User.h"

#include "Engine/State/ClientStore.h"
#include "Engine/Store/PurchaseRewardFulfiller.h"
#include "Foundation/Bytes.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"

namespace Tarrowby {

using namespace Norvex;

// The digests of the latest purchases, the newest last, under one key of the player's state.
class GrantedPurchases final : public IGrantedPurchases {
public:
    static constexpr std::string_view KEY = "grantedPurchases";
    static constexpr int32_t LIMIT = 100;

    bool Contains(std::string_view purchaseId) const override {
        // A missing entry counts as an empty list, so a new player has no granted purchases.
        const List digests = Lenient<List>(ServiceRef<User>()->StateData(), KEY).value_or(List());
        return std::ranges::count(digests, Value(DigestOf(purchaseId))) > 0;
    }
    void Add(std::string_view purchaseId) override {
        // An id already in the list keeps its place and isn't moved to the newest end.
        if (Contains(purchaseId))
            return;
        const Dictionary state = ServiceRef<User>()->StateData();
        const List digests = Lenient<List>(state, KEY).value_or(List());
        digests.Add(DigestOf(purchaseId));
        // With 100 digests stored, the next makes 101, and the one at index 0, the oldest, goes.
        while (digests.Count() > LIMIT)
            digests.RemoveAt(0);
        // Needed for the first purchase, when the list was created here and isn't part of the
        // state yet.
        state.Set(KEY, digests);
    }
    bool Write() override { return WritePlayerState(); }

    static void Describe(TypeDescription<GrantedPurchases> type) {
        type.Interface<IGrantedPurchases>().Constructor<>();
    }

private:
    // Gives 64 hex digits however long the id is, and the id itself is not stored.
    static std::string DigestOf(std::string_view purchaseId) {
        return ToHex(Sha256(ByteView(reinterpret_cast<const uint8_t *>(purchaseId.data()), purchaseId.size())));
    }
};
DESCRIBED_TYPE(GrantedPurchases, "Tarrowby.GrantedPurchases")

}
