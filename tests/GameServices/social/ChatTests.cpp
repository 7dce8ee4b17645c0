/*
 * Runs ChatManager against a backend whose answers are scripted in advance. Answers for the same
 * path are used in the order they were added, so they have to be in place before the call that
 * needs them. Connect notes messages, errors and disconnections in heard as they arrive, and the
 * tests compare that text and the requests the backend received.
 */
#include "GameServices/ClientFixture.h"

#include "GameServices/chat/ChatManager.h"

namespace gs::chat {
namespace {

using StandIns::Fault;

class ChatTest : public GSClientTest {
protected:
    ChatManager &Chat() { return Service<ChatManager>(); }
    void Script(const std::string &path, std::string_view json, int status = 200) {
        StandIns::Answer answer = StandIns::Answer::OfJson(Tree(json), status);
        // The header is fixed when the script is added, so a new value in session applies to later
        // scripts.
        answer.headers["X-GS-SessionId"] = session;
        backend.AddFault("/chat/" + path, Fault::Scripted(answer));
    }
    void Connect(std::string_view answer = "{}") {
        Chat().Received.Add([this](const ChatEventArgs &args) { heard += *args.Messages.at(0).Body + " "; });
        Chat().Error.Add([this](const ChatEventArgs &args) { heard += args.Error + " "; });
        Chat().Disconnected.Add([this] { heard += "disconnected "; });
        Script("connect", answer);
        EXPECT_TRUE(Chat().Connect("room", -1));
        Wait(1);
    }

    std::string heard;
    std::string session = "session";
};

TEST_F(ChatTest, ItPollsAsLongAsTheServerSaysSoAndKnowsTheSession) {
    ASSERT_TRUE(Start());
    // The bare 1 in the list is no message and is skipped; l becomes LastMessage.
    Script("poll", "{r: 'x', l: 7, m: [1, {b: 'hello'}]}");
    Script("poll", "{e: 'who?', c: 9}", 500);
    Connect("{r: 'c', a: 2}");
    EXPECT_EQ(heard, "hello disconnected 500 - who? ");
    EXPECT_EQ(Chat().LastMessage(), 7);
    EXPECT_EQ(Chat().TrustLevel(), 2);
    EXPECT_EQ(backend.Requests("/chat/poll").at(1).Header("X-GS-SessionId"), "session");
    EXPECT_FALSE(Chat().IsConnected());

    Connect();
    EXPECT_FALSE(Chat().Connect("room", 7));
    Script("get", "{r: 'c'}");
    Script("disconnect", "{}");
    Chat().GetMessages(0, 5);
    Chat().Disconnect();
    Wait(1);
    EXPECT_FALSE(Chat().IsConnected());
}

TEST_F(ChatTest, ALateAnswerFromTheLastRoomMeansNothingInTheNextOne) {
    ASSERT_TRUE(Start());
    backend.AddFault("/chat/poll", Fault::Slow(TimeSpan::FromSeconds(3)));
    Connect("{r: 'c'}");
    Script("disconnect", "{}");
    Chat().Disconnect();
    session = "next";
    Connect();
    heard.clear();
    Wait(3);
    EXPECT_EQ(heard, "");
    EXPECT_TRUE(Chat().IsConnected());
    // The second Connect was answered without r and starts no poll, so the one request is that of
    // the first room.
    EXPECT_EQ(backend.Requests("/chat/poll").size(), 1u);
}

TEST_F(ChatTest, WhatWasNotAcknowledgedGoesOutAgainAlsoAfterARestart) {
    ASSERT_TRUE(Start());
    Connect();
    Script("send", "{}", 503);
    Chat().Send(*Chat().CreateMessage(ChatMessageType::TEXT, "hi"));
    Script("poll", "{}");
    backend.AddFault("/chat/send", Fault::Silent());
    Wait(16);
    EXPECT_EQ(heard, "503 - Unknown ");

    for (int start = 0; start < 2; ++start) {
        ASSERT_TRUE(Restart());
        Script("poll", "{}");
        Script("send", "{}");
        Connect("{r: 'c'}");
    }
    const std::vector<Dictionary> sent = backend.Bodies("/chat/send");
    // One send was refused, one left unanswered and one came after the first restart; acknowledged
    // there, the message is not sent after the second.
    ASSERT_EQ(sent.size(), 3u);
    EXPECT_EQ(Json::Stringify(sent[2]), Json::Stringify(sent[0]));
}

}
}
