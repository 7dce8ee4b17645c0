/*
 * Checks how blockades of several kinds overlap and when waiting actions are released. Tokens
 * carry a bit mask of kinds, and the fixture notes the masks of the start and stop events together
 * with the actions that run, so the tests can compare the whole sequence. Further tests let
 * components hold the tokens, change them from within event handlers, and wait for the warning
 * about forgotten ones.
 */
#include "Engine/EngineFixture.h"
#include "Engine/Services/Blocker.h"
#include "Engine/UI/Binding/CoreBehaviour.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace Norvex {

namespace {

class BlockadeTest : public EngineTest {
protected:
    BlockadeTest() {
        Services::Event()->AddEventHandler<StartBlockadeEvent>(
            [this](const BlockadeEvent &event) { notes.push_back("start " + ToText(event.Mask)); });
        Services::Event()->AddEventHandler<StopBlockadeEvent>(
            [this](const BlockadeEvent &event) { notes.push_back("stop " + ToText(event.Mask)); });
    }
    Action Note(const std::string &text) {
        return [this, text] { notes.push_back(text); };
    }

    BlockadeService &blockade = *Services::Blockade();
    std::vector<std::string> notes;
};

}

// Events report only kinds that change: mask 12 is 4 + 8, and as 4 is already blocked, t2 starts
// just 8. Removing t1 releases nothing because t2 still holds 4. W2 needs both kinds free and
// blocks 8 again, so W3 has to wait until the last Remove(). Adding t3 twice counts once.
TEST_F(BlockadeTest, TellsOfKindsAndReleasesWhoWaits) {
    BlockadeToken t1(nullptr, 4);
    BlockadeToken t2(nullptr, 12);
    BlockadeToken t3(nullptr, 8);
    for (BlockadeToken *token : {&t1, &t2, &t3, &t3})
        blockade.Add(*token);
    blockade.WhenNotBlocked(4, Note("W1"));
    blockade.WhenNotBlocked(12, [&] {
        notes.push_back("W2");
        blockade.Add(t3);
    });
    blockade.WhenNotBlocked(8, Note("W3"));
    for (BlockadeToken *token : {&t1, &t2, &t3, &t3})
        blockade.Remove(*token);
    blockade.WhenNotBlocked(-1, Note("free"));

    EXPECT_THAT(notes,
                ElementsAre("start 4", "start 8", "stop 4", "W1", "stop 8", "W2", "start 8", "stop 8", "W3", "free"));
}

TEST_F(BlockadeTest, ComponentsHoldOneTokenUntilTheirEnd) {
    const auto blocker = SceneObject::New("Curtain")->AddComponent<BlockadeTypeBlocker>();
    Instance::Of(*blocker).Set("blockadeType", 12);
    blocker->Block();
    blocker->Block();
    // An assertion that ends the test, because the next line reads the first element.
    ASSERT_EQ(blockade.GetActiveBlockadeTokenInfos().size(), 1);
    EXPECT_EQ(blockade.GetActiveBlockadeTokenInfos()[0].ToString(),
              "BlockadeToken[Mask:Input, Loading, OwnerName:<b>Curtain</b>, OwnerType:Norvex.BlockadeTypeBlocker]");

    DestroyImmediate(blocker);
    EXPECT_THAT(notes, ElementsAre("start 12", "stop 12"));
}

struct Holder : CoreBehaviour {
    using CoreBehaviour::Block;
    using CoreBehaviour::Unblock;
};

TEST_F(BlockadeTest, AComponentMayBlockAndUnblockWhileItsTokensEnd) {
    Holder *holder = SceneObject::New("Holder")->AddComponent<Holder>();
    holder->Block(BlockadeType::Popups);
    // The handler blocks again while Unblock() is still ending the old token. The new block must
    // survive that, and the handler must go before the second Unblock(), or it would block once
    // more.
    const Connection again =
        Services::Event()->AddEventHandler<StopBlockadeEvent>([&] { holder->Block(BlockadeType::Popups); });
    holder->Unblock(BlockadeType::Popups);
    Services::Event()->RemoveEventHandler<StopBlockadeEvent>(again);
    EXPECT_TRUE(blockade.IsBlocked(BlockadeType::Popups));
    holder->Unblock(BlockadeType::Popups);
    EXPECT_FALSE(blockade.IsBlocked(BlockadeType::Popups));

    const std::vector<BlockadeType> types{BlockadeType::Popups, BlockadeType::Input, BlockadeType::Loading};
    for (const BlockadeType type : types)
        holder->Block(type);
    // Destroying the holder ends its tokens, and each stop event makes it unblock all three kinds
    // in the middle of that.
    Services::Event()->AddEventHandler<StopBlockadeEvent>([&] {
        for (const BlockadeType type : types)
            holder->Unblock(type);
    });
    DestroyImmediate(holder);
    EXPECT_FALSE(blockade.IsBlocked(BlockadeType::All));
}

// Adding and removing brief restarts the minute, so nothing is reported 59 seconds later, although
// forgotten is 99 seconds old by then. One second more brings the warning, and another 100 do not
// repeat it.
TEST_F(BlockadeTest, ReportsForgottenTokensOnceAMinuteAfterTheLastChange) {
    std::vector<std::string> warnings;
    services.Resolve<LoggingService>()->SetLevel("Norvex.BlockadeService", LogLevel::Warn);
    const Connection console = Console::AddHandler([&](const ConsoleEntry &entry) { warnings.push_back(entry.text); });

    BlockadeToken forgotten(nullptr, 4);
    blockade.Add(forgotten);
    StepSeconds(40);
    TypedBlockadeToken brief(nullptr, BlockadeType::Loading);
    blockade.Add(brief);
    blockade.Remove(brief);
    StepSeconds(59);
    EXPECT_THAT(warnings, IsEmpty());
    StepSeconds(1);
    StepSeconds(100);
    EXPECT_THAT(warnings, ElementsAre(HasSubstr("BlockadeService has had no activity for 60 second(s)! Active Tokens:\n"
                                                "BlockadeToken<Mask:4, Owner:>")));
    // The handler refers to the local list, so it must not outlive the test.
    Console::RemoveHandler(console);
}

}
