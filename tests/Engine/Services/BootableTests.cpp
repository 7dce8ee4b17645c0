/*
 * Checks that a config bootable hears nothing before Initialize and follows changes after it: of
 * the two events dispatched around the call, just the second is counted.
 */
#include "Engine/Services/Bootable.h"

#include "Engine/EngineFixture.h"
#include "Foundation/Describe.h"

namespace Norvex {

namespace {

struct Follower : ConfigBootableObject {
    void OnConfigChange(const ConfigChangeEvent &) override { ++changes; }
    int changes = 0;
};

}

TEST_F(EngineTest, AConfigBootableFollowsTheConfigurationOnceItIsInitialized) {
    const Owned<Follower> follower = CreateAsset<Follower>();
    Services::Event()->Dispatch<ConfigChangeEvent>();
    follower->Initialize();
    Services::Event()->Dispatch<ConfigChangeEvent>();
    EXPECT_EQ(follower->changes, 1);
}

}
