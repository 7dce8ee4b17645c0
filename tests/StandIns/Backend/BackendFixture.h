#pragma once

#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Hostside/StageFixture.h"
#include "Hostside/Web/WebRequest.h"
#include "StandIns/Backend/TestBackend.h"

namespace StandIns {

// JSON with single quotes in place of double ones.
inline Value Tree(std::string_view text) { return Json::Parse(Replace(text, "'", "\"")); }
inline std::string Text(const Value &tree) { return Replace(Json::Stringify(tree), "\"", "'"); }

// Speaks to a backend over HTTP, as a client would. The backend's seed is a folder with a few small files.
class BackendTest : public StageTest {
protected:
    static std::filesystem::path NewFolder(const FileSet &files = {}) {
        const std::filesystem::path folder = testing::TempDir() + ToText(Uuid::Random());
        std::filesystem::create_directories(folder);
        for (const auto &[name, content] : files)
            WriteFile(folder / name, Replace(content, "'", "\""));
        return folder;
    }

    // The request goes out with the next frame.
    static std::unique_ptr<WebRequest> Begin(const char *method, const std::string &path, std::string_view body = "",
                                             const WebHeaders &headers = {}) {
        auto request = std::make_unique<WebRequest>(method, ServerRoot::Address() + path);
        for (const auto &[name, value] : headers)
            request->SetHeader(name, value);
        request->SetBody(ByteView(Replace(body, "'", "\"")).Copy());
        request->Send();
        return request;
    }
    // The status is 0 where no whole answer has come.
    Answer Fetch(const char *method, const std::string &path, std::string_view body = "",
                 const WebHeaders &headers = {}) {
        const auto request = Begin(method, path, body, headers);
        Step();
        EXPECT_TRUE(request->IsOver());
        return {request->ResponseCode(), request->ResponseHeaders(), std::string(ByteView(request->Body()).Text())};
    }
    Answer Post(const std::string &name, std::string_view body = "{}") {
        return Fetch("POST", "/gs/tarrowby/" + name, body, {{"X-GS-DeviceId", device}});
    }
    // The answer without its out-of-band data.
    std::string Ask(const std::string &name, std::string_view body = "{}") {
        const Answer answer = Post(name, body);
        if (answer.status != 200)
            return ToText(answer.status);
        const Dictionary tree = Json::Parse(answer.body).AsDictionary();
        tree.Remove("_");
        return Text(tree);
    }
    // Sends out-of-band data under this key, and returns what the answer has under the same key.
    std::string Exchange(const std::string &key, const std::string &data = "null") {
        const Value answer = Json::Parse(Post("nop", "{'_':{'" + key + "':" + data + "}}").body);
        const Value *found = answer.AsDictionary()["_"].AsDictionary().Find(key);
        return found ? Text(*found) : "none";
    }

    const std::filesystem::path seed = NewFolder({
        {"config/game.json", "{'lives':5,'moves':20,'name':'Tarrowby'}"},
        {"games/other.json", "{'level':7}"},
        {"bundles/festive/pictures/Title.svg", "<svg/>"},
        {"pages/terms.html", "<p>Be kind</p>"},
    });
    Frame::SettingsCheck settingsCheck = [](auto, const Dictionary &) {
        return std::vector<Kelvane::CommonSdk::SettingSlip>();
    };
    TestBackend backend{seed,
                        [this](auto model, const Dictionary &settings) { return settingsCheck(model, settings); }};
    std::string device = "phone";
};

}
