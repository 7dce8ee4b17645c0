/*
 * Checks how clients learn of a new configuration and rebuild it from downloads. A client starts
 * from a base, applies the transforms of a token and then, if it has one, those of its whitelist,
 * which the helper Read does in the same order. Exchange and the polls show when a token or
 * whitelist is announced, and when the backend falls silent because the client has confirmed both.
 */
#include "StandIns/Backend/BackendFixture.h"

#include "Foundation/Conversion.h"
#include "GameServices/data/BinaryData.h"
#include "GameServices/xform/JXform.h"
#include "GameServices/zip/ZipInputStream.h"
#include "StandIns/Backend/Protocol/ConfigurationTokens.h"
#include "StandIns/Backend/Protocol/LiveConfiguration.h"

namespace StandIns {

class BackendTokenTest : public BackendTest {
protected:
    using Roots = std::map<std::string, Bytes>;

    // Fetches a zip archive and returns its entries by name, one for each root of the
    // configuration. An entry has to be selected with GetEntry before ReadToEnd reads it.
    Roots Download(const std::string &path) {
        const Answer answer = Fetch("GET", "/1/dev/" + path);
        EXPECT_EQ(answer.status, 200) << answer.body;
        gs::zip::ZipInputStream archive(std::make_shared<MemoryStream>(ByteView(answer.body).Copy()));
        Roots entries;
        for (const std::string &name : archive.EntryNames()) {
            archive.GetEntry(name);
            entries[name] = archive.ReadToEnd();
        }
        return entries;
    }
    // What a client reads after it has applied the transforms of these layers to the base.
    std::string Read(std::initializer_list<std::string> layers) {
        Roots roots = Download("bases/" + base);
        for (const std::string &layer : layers) {
            for (const auto &[name, transform] : Download("games/tarrowby/xforms/" + base + "/" + layer)) {
                // A layer may bring a root that the base lacks, such as "shop". Its transform
                // still needs some input, so such a root starts from this single byte.
                Bytes &root = roots.try_emplace(name, Bytes{0x80}).first->second;
                root = gs::xform::JXform(transform).transform(root).value();
            }
        }
        const Dictionary tree;
        for (const auto &[name, root] : roots)
            tree.Set(name, gs::data::BinaryData(std::make_shared<const Bytes>(root)).Obj());
        return Text(tree);
    }
    static std::string TextAt(const std::string &json, const char *key) {
        return Convert<std::string>(Tree(json).AsDictionary()[key]);
    }

    // Initialized after the fixture's backend and before the test's body, so each test finds this
    // base in place.
    const std::string base =
        backend.Steer<ConfigurationTokens>()->AddBase(Tree("{'game':{'lives':3},'old':{'a':1}}").AsDictionary()).id;
};

TEST_F(BackendTokenTest, TokensAndWhitelistsAreAnnouncedUntilAcknowledged) {
    EXPECT_EQ(Exchange("c2"), "none");
    backend.Steer<LiveConfiguration>()->Change("shop.open", true);
    const std::string token = TextAt(Exchange("c2", "{'cmd':'bsp'}"), "t");
    EXPECT_EQ(Exchange("c2"), "{'t':'" + token + "','l':[]}");
    EXPECT_EQ(Exchange("c2", "{'at':'" + token + "','aw':'AAAAAAAAAAA='}"), "none");
    // The base's "old" isn't in the live configuration, and its root becomes empty but doesn't
    // vanish. "shop" is new, and lives go from 3 to 5.
    EXPECT_EQ(Read({token}), "{'game':{'lives':5,'moves':20,'name':'Tarrowby'},'old':{},'shop':{'open':true}}");

    backend.Steer<ConfigurationTokens>()->SetWhitelist(backend.Player(), Tree("[['game.lives',9]]").AsList());
    const std::string whitelist = TextAt(Exchange("c2"), "w");
    // The whitelist's layer has to come after the token's, as it builds on the token's result:
    // lives go from 3 to 5 and then to 9.
    EXPECT_THAT(Read({token, token + "/wl/" + whitelist}), testing::StartsWith("{'game':{'lives':9,'moves':20,"));
    EXPECT_EQ(Exchange("c2", "{'at':'" + token + "','aw':'" + whitelist + "'}"), "none");

    backend.Steer<LiveConfiguration>()->Change("game.moves", 25);
    EXPECT_NE(TextAt(Exchange("c2"), "t"), token);
    // The list itself is unchanged, but its transforms belong to one token, so a new token brings
    // a new whitelist id.
    EXPECT_NE(TextAt(Exchange("c2"), "w"), whitelist);
    backend.Steer<ConfigurationTokens>()->SetWhitelist(backend.Player(), nullptr);
    EXPECT_EQ(TextAt(Exchange("c2"), "w"), "AAAAAAAAAAA=");
}

TEST_F(BackendTokenTest, APollIsToldWhatIsNew) {
    const auto poll = [&](const std::string &body) { return Fetch("POST", "/1/dev/games/tarrowby/tokens", body); };
    const std::string news = poll("{'token':null,'whitelist':'AAAAAAAAAAA='}").body;
    // The object stays open, so that each poll can add fields to it.
    const std::string held = "{'token':'" + TextAt(news, "token") + "','pushID':'" + TextAt(news, "pushID") + "'";
    EXPECT_EQ(poll(held + "}").status, 204);
    EXPECT_EQ(poll(held + ",'changed':true}").body, news);

    backend.Steer<ConfigurationTokens>()->SetWhitelist("tester", Tree("[['game.lives',9]]").AsList());
    EXPECT_THAT(poll(held + ",'server':{'clientId':'tester'}}").body, testing::HasSubstr("whitelist"));
}

TEST_F(BackendTokenTest, WhatIsNotKnownIsRefusedWithACode) {
    const std::string transforms = "/1/dev/games/tarrowby/xforms/" + base;
    // Well-formed but unknown ids give 404, with one code for bases and another for tokens and
    // whitelists. The short id after the loop is refused with 400 instead.
    const std::pair<std::string, const char *> cases[] = {
        {"/1/dev/bases/AQAAAAAAAAA=", "19"},
        {transforms + "/AAAAAAAAAAAAAAAAAAAAAAA=", "32"},
        {transforms + "//wl/AQAAAAAAAAA=", "32"},
    };
    for (const auto &[path, code] : cases) {
        const Answer answer = Fetch("GET", path);
        EXPECT_EQ(answer.status, 404) << path;
        EXPECT_EQ(TextAt(answer.body, "code"), code) << path;
    }
    EXPECT_EQ(Fetch("GET", transforms + "/AAAA").status, 400);
    EXPECT_EQ(Fetch("GET", "/1/dev/games/tarrowby/bases/current").headers["X-GS-Fingerprint"], base);
}

}
