/*
 * Plays the native side of a plugin by handing JSON to the receiver on the scene object that bears
 * the context's name. Events go on to the client, callbacks go by their id to the function
 * registered for it, and logs go to the console or the log lines. A context has to exist before
 * Receiver() is used.
 */
#include "PluginCoreSdk/PluginContext.h"

#include "CommonSdk/LoggedLines.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/StageFixture.h"
#include "PluginCoreSdk/AbstractPluginContext.h"

namespace Kelvane::PluginCore {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct SilentNativeContext final : IHostsidePluginContext {
    void open(const std::string &sceneObjectName) override { name = sceneObjectName; }
    void sendMessage(const std::string &, const std::string &) override {}
    static void Describe(TypeDescription<SilentNativeContext> type) { type.Interface<IHostsidePluginContext>(); }
    std::string name;
};
DESCRIBED_TYPE(SilentNativeContext, IHostsidePluginContext::ClassName)

struct Weather final : PluginMessage {
    // A field missing from the JSON keeps its default, so an answer without Data reads as "clear"
    // and 0.
    static void Describe(TypeDescription<Weather> type) {
        type.Base<PluginMessage>().Field<&Weather::sky>("sky").Field<&Weather::degrees>("degrees");
    }
    std::string sky = "clear";
    int32_t degrees = 0;
};

struct WeatherClient final : AbstractPluginContext {
    void OnEventReceived(const PluginEvent &event) override { events.push_back(event.Event + ":" + event.Data); }
    std::vector<std::string> events;
};

struct PluginContextTest : StageTest {
    PluginContextManager &Receiver() { return *SceneObject::Find("Weather")->GetComponent<PluginContextManager>(); }

    CommonSdk::LoggedLines lines;
    WeatherClient client;
};

TEST_F(PluginContextTest, EventsAndCallbacksReachTheClient) {
    const PluginContext context(&client, "Weather");
    EXPECT_EQ(dynamic_cast<SilentNativeContext &>(*context.Context()).name, "Weather");
    Receiver().OnEventReceived(R"({"Event": "OnRain", "Data": "{}"})");
    EXPECT_THAT(client.events, ElementsAre("OnRain:{}"));

    std::vector<std::string> answers;
    std::set<int64_t> ids;
    const auto note = [&](const Weather &weather) {
        answers.push_back(weather.sky + ToText(weather.degrees) + weather.Message);
    };
    // All callbacks stay registered together, so an id used twice would make the set smaller than
    // 1100.
    for (int i = 0; i < 1100; ++i)
        ids.insert(context.RegisterCallback<Weather>(note));
    EXPECT_EQ(ids.size(), 1100u) << "No two have the same id";
    const std::string id = ToText(*ids.begin());
    // With Data, the answer is read from it alone and the outer Message is left out: "grey7".
    // Without Data, a default Weather takes the Message: "clear0m". Both use one id, so a callback
    // stays registered after its first answer.
    Receiver().OnCallbackReceived(R"({"Data": "{\"sky\": \"grey\", \"degrees\": 7}", "Message": "m", "CallbackId": )" +
                                  id + "}");
    Receiver().OnCallbackReceived(R"({"Message": "m", "CallbackId": )" + id + "}");
    EXPECT_THAT(answers, ElementsAre("grey7", "clear0m"));

    // Not JSON objects, unknown or wrong ids, and last a valid id whose Data isn't an object. All
    // throw, and none may call the function.
    for (const std::string &text :
         std::vector<std::string>{"", "[]", "{", R"({"CallbackId": -5})", R"({"CallbackId": "x"})",
                                  R"({"Data": "7", "CallbackId": )" + id + "}"})
        EXPECT_ANY_THROW(Receiver().OnCallbackReceived(text)) << text;
    EXPECT_EQ(answers.size(), 2u);
}

TEST_F(PluginContextTest, ALogIsWrittenWithItsDataOnlyBesideAnException) {
    const PluginContext context(&client, "Weather");
    // There is Data here but no Exception, so only the message is written.
    Receiver().OnLogReceived(R"({"Severity": 6, "Message": "wet", "Data": "{\"a\": 1}"})");
    EXPECT_THAT(TakeErrors(), ElementsAre("GS Plugin Core - Weather - wet"));
    Receiver().OnLogReceived(R"({"Severity": 6, "Message": "wet", "Data": "7", "Exception": "E", "StackTrace": "S"})");
    EXPECT_THAT(TakeErrors(), ElementsAre("GS Plugin Core - Weather - wet\nData: 7\nNative Exception: E\nStack:\nS"));
    // Empties the lines left by the logs above, so the next check sees only "dry".
    lines.Take();
    Receiver().OnLogReceived(R"({"Severity": 7, "Message": "dry"})");
    EXPECT_THAT(lines.Take(), ElementsAre("Error: dry")) << "and nothing on the console";
    // This severity is dropped without a trace or an exception.
    Receiver().OnLogReceived(R"({"Severity": 9, "Message": "odd"})");
    EXPECT_THAT(lines.Take(), IsEmpty());
}

TEST_F(PluginContextTest, ASecondContextOfThatNameTakesThePlaceOfTheFirst) {
    // Both a client and a name are needed; the second call shows that a client alone isn't enough.
    EXPECT_THROW(PluginContext(nullptr, ""), ArgumentMissingError);
    EXPECT_THROW(PluginContext(&client, ""), ArgumentMissingError);
    const PluginContext first(&client, "Weather");
    WeatherClient other;
    const PluginContext second(&other, "Weather");
    // The first context still exists, yet only the second client hears the event. Missing Data
    // arrives as empty text.
    Receiver().OnEventReceived(R"({"Event": "OnRain"})");
    EXPECT_THAT(client.events, IsEmpty());
    EXPECT_THAT(other.events, ElementsAre("OnRain:"));
}

}
}
