/*
 * Checks how a translation service picks a locale, loads its table and looks up text. The fixture
 * writes two small tables and three fonts and describes five locales; a test then creates the
 * service with Start and changes locale with Choose. Loading takes frames, so a new locale counts
 * only after steps, and LocaleChanged records the order in which locales were really applied.
 * Device settings and blockades must be in place before Start.
 */
#include "Engine/UI/Text/TranslationService.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/LoggingService.h"
#include "Foundation/Json.h"
#include "Hostside/ContentFixture.h"
#include "Hostside/Text/Font.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace Norvex {

namespace {

class TranslationTest : public ContentTest {
protected:
    TranslationTest() {
        // The service takes the device's locale from the environment, so it is fixed here and
        // removed in the destructor to keep other tests independent of it.
        setenv("LC_ALL", "en_US.UTF-8", 1);
        services.BindInstance(std::make_shared<LoggingService>());
        services.BindInstance(std::make_shared<EventService>());
        services.BindInstance(std::make_shared<BlockadeService>());
        services.BindInstance(std::make_shared<AsyncService>());
        services.Bind<AssetService>();
        Write("us", R"({"type": "LocalizationData", "translations": [{"Key": "cookie", "Value": "cookie"},
            {"Key": "tea", "Value": "tea"}, {"Key": "jam", "Value": "jam"}, {"Key": "moves", "Value": "{0} moves"},
            {"Key": "moves_1", "Value": "a move"}, {"Key": "20_PLACE", "Value": "twentieth"},
            {"Key": "GENERIC_PLACE", "Value": "#{0}"}]})");
        // Differs from the us table on purpose: tea has an empty text, jam is missing, and scone
        // exists here alone.
        Write("gb", R"({"type": "LocalizationData", "translations": [{"Key": "cookie", "Value": "biscuit"},
            {"Key": "tea", "Value": ""}, {"Key": "scone", "Value": "scone!"}]})");
        for (const char *font : {"base", "other", "han"})
            Write(font, R"({"type": "Font"})");
        // The asset named lost is never written, which makes fr_fr a locale that can be chosen but
        // fails to load. Both Chinese locales borrow the gb table, since the tests look at their
        // tags and fonts and not at their texts.
        config.Locales = {{"en_us", "English", WeakReference("us")},
                          {"en_gb", "British", WeakReference("gb")},
                          {"fr_fr", "Français", WeakReference("lost")},
                          {"zh_tw", "繁體", WeakReference("gb")},
                          {"zh", "简体", WeakReference("gb")}};
        config.FontFallbackData = {{WeakReference("base"), {{"zh", WeakReference("han")}}}};
    }
    ~TranslationTest() override { unsetenv("LC_ALL"); }

    // Kept out of the constructor so that a test can first change the environment, hold a blockade
    // or load a font.
    TranslationService &Start() {
        texts = std::make_unique<TranslationService>(config);
        texts->LocaleChanged.Add([this] { applied.push_back(texts->CurrentLocale()); });
        return *texts;
    }
    // Needs Start first. The 30 frames give the load time to finish or fail.
    void Choose(std::string_view tag) {
        texts->SetCurrentLocale(tag);
        Step(30);
    }

    Services &services = Services::Container();
    TranslationService::Config config;
    std::unique_ptr<TranslationService> texts;
    std::vector<std::string> applied;
};

}

TEST_F(TranslationTest, FindsTheLocaleOfATag) {
    Start();
    // A script such as latn is passed over, while hant and hans choose between the two Chinese
    // locales. Case matters after an underscore: en-gb finds en_gb, but en_GB ends at en_us. The
    // tag brit resembles no locale's tag, just the name British. Unknown and empty tags end at
    // en_us.
    const std::pair<std::string, std::string> cases[] = {
        {"en-gb", "en_gb"},   {"en_latn_gb", "en_gb"}, {"en_GB", "en_us"}, {"fr-CA", "fr_fr"}, {"brit", "en_gb"},
        {"zh-hant", "zh_tw"}, {"zh_hans_hk", "zh"},    {"zh_hk", "zh_tw"}, {"de", "en_us"},    {"", "en_us"}};
    for (const auto &[tag, locale] : cases)
        EXPECT_EQ(texts->GetParsedLocale(tag), locale) << tag;
}

TEST_F(TranslationTest, FillsPlacesAndSurvivesWhatIsMissing) {
    Start();
    // The second argument selects the form and the rest fill the places. A count of 1 finds
    // moves_1, 0 falls back to moves, and without a value to fill it the place stays in the text.
    EXPECT_EQ(texts->TranslatePlural("moves", 0, 0), "0 moves");
    EXPECT_EQ(texts->TranslatePlural("moves", 1, 1), "a move");
    EXPECT_EQ(texts->TranslatePlural("moves", 2), "{0} moves");
    // 20 has an entry of its own, while 21 has none and goes through GENERIC_PLACE.
    EXPECT_EQ(texts->GetLocalizedOrdinal(20), "twentieth");
    EXPECT_EQ(texts->GetLocalizedOrdinal(21), "#21");
    // The single value belongs to place 0, so {1} has nothing to take and is left as it is. An
    // unknown key serves as its own text.
    EXPECT_EQ(texts->Translate("{1}", 5), "{1}");
    EXPECT_EQ(texts->Translate("  "), "");
}

TEST_F(TranslationTest, TakesTheDevicesLocaleOnceTheAppIsInitialised) {
    setenv("LC_ALL", "en_GB.UTF-8", 1);
    // While this token is held the app does not count as initialised, so 30 frames pass without
    // the British table being used.
    TypedBlockadeToken<BlockadeType> start(nullptr, BlockadeType::AppInitialized);
    Services::Blockade()->Add(start);
    Start();
    Step(30);
    EXPECT_EQ(texts->Translate("cookie"), "cookie");
    Services::Blockade()->Remove(start);
    Step(30);
    EXPECT_EQ(texts->Translate("cookie"), "biscuit");
    // Neither an empty text nor a missing key may leave a blank on the screen. In the other
    // direction, scone has a text in gb but no entry in us, and the key comes back instead of that
    // text.
    EXPECT_EQ(texts->Translate("tea"), "tea");
    EXPECT_EQ(texts->Translate("jam"), "jam");
    EXPECT_EQ(texts->Translate("scone"), "scone");

    texts->SetVisualDebuggingEnabled(true);
    Step(30);
    const DebugTextWrapper marks;
    EXPECT_EQ(marks.Format("a"), "<color=green>!!!</color>a<color=green>!!!</color>");
    // With debugging on, the word is cookie again rather than biscuit, and it carries the marks
    // twice.
    EXPECT_EQ(texts->Translate("cookie"), marks.Format(marks.Format("cookie")));
}

TEST_F(TranslationTest, OnlyTheNewestRequestFollowsAChangeAndAFailedOneChangesNothing) {
    // The first request is already loading when zh and en_us arrive. It is still applied, but
    // en_us takes the place of the waiting zh, which never is.
    Start().SetCurrentLocale("en_gb");
    texts->SetCurrentLocale("zh");
    Choose("en_us");
    EXPECT_THAT(applied, ElementsAre("en_gb", "en_us"));

    std::string failure;
    texts->LocaleChangeFailedEvent.Add([&](const std::string &error) { failure = error; });
    // Resolves to fr_fr, whose table cannot be loaded. The failure is reported and logged, and the
    // locale in use stays.
    Choose("fr");
    EXPECT_EQ(failure, "LocalizationData for fr_fr failed to load");
    EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr(failure)));
    EXPECT_EQ(texts->CurrentLocale(), "en_us");
}

TEST_F(TranslationTest, AllFontsTakeTheFallbacksOfTheLocale) {
    // Loaded before the service starts, and not the font that the fallback data names, so the
    // fallbacks have to reach fonts beyond the configured one.
    const Ref<Font> other = ContentLoader::Current().Load<Font>("other");
    Start();
    Choose("zh");
    EXPECT_THAT(other->Fallbacks(), ElementsAre(ContentLoader::Current().Load<Font>("han")));
    Choose("en_gb");
    // A locale without fallbacks must clear those of the one before it.
    EXPECT_TRUE(other->Fallbacks().empty());
}

TEST(TextConfig, SkipsWhatHasAnotherShape) {
    TextConfig config;
    // Entries of the wrong shape are dropped one by one: the object under c and the number in
    // place of the zh table. A number where a text belongs is converted, so 5 becomes "5".
    config.FromObject(Json::Parse(R"({"textKeyOverrides": {"a": "b", "c": {}}, "kvo": {"en_us": {"d": 5}, "zh": 1}})"));
    // Something that is not an object at all leaves the values read before untouched.
    config.FromObject(7);
    EXPECT_EQ(config.TextKeyOverrides(), (TextTable{{"a", "b"}}));
    EXPECT_EQ(config.TextKeyValueOverrides(), (std::map<std::string, TextTable>{{"en_us", {{"d", "5"}}}}));
}

}
