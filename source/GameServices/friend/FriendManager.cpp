#include "GameServices/friend/FriendManager.h"

#include "Foundation/Describe.h"

namespace gs::friends {

void FriendManager::Describe(TypeDescription<FriendManager> type) { type.Abstract(); }
DESCRIBED_TYPE(FriendManager, "gs.friend.FriendManager")

}
