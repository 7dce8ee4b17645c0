/*
 * Plays films with a VideoPlayer and checks which picture is shown, which events come and what is
 * heard. A film is JSON text, plain or compressed, with a frame rate, a list of SVG pictures and
 * perhaps a sound. The fixture writes it to a file in the content folder, gives the player that
 * file's address and steps frames until a callback adds a letter to a shared string. The order of
 * the letters is the order of the events. The pictures differ in width, so a texture's width tells
 * which one it shows.
 */
#include "Hostside/Animation/VideoPlayer.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/ContentFixture.h"
#include "Hostside/WaveFile.h"

#include "Foundation/Bytes.h"
#include "Foundation/Files.h"
#include "Foundation/Uri.h"

#include <thread>

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class FilmTest : public ContentTest {
protected:
    FilmTest() {
        player->OnPrepared.Add([this] { heard += "p"; });
        player->OnFailed.Add([this](const std::string &problem) {
            heard += "f";
            message = problem;
        });
        player->OnEnded.Add([this] { heard += "e"; });
    }

    static std::string Square(int size) {
        return "<svg xmlns='http://www.w3.org/2000/svg' width='" + std::to_string(size) + "' height='4'/>";
    }
    // Four pictures in two seconds. The second one is the same as the first.
    static std::string Film(const std::string &more = "") {
        // What is passed as more lands behind the closed list of frames, so it has to begin with a
        // comma.
        return R"({"frameRate": 2, "frames": [")" + Square(1) + R"(", "", ")" + Square(3) + R"(", ")" + Square(5) +
               "\"]" + more + "}";
    }
    void Load(ByteView film) {
        const auto file = ContentLoader::Current().Root() / "a film";
        WriteFile(file, film);
        // The path is the same at each call, so the address changes in between; the second call
        // then counts as new even if only the file's content differs.
        player->SetAddress("");
        player->SetAddress(Uri::FromFile(file).AbsoluteUri());
    }

    // Steps until the player has raised an event. This takes real time, since another thread reads the film.
    void StepUntilHeard() {
        // Returns at once if a letter is left from before, so a test that waits again clears heard
        // first.
        while (heard.empty()) {
            Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }

    VideoPlayer *const player = SceneObject::New("Player")->AddComponent<VideoPlayer>();
    // No picture of Film() is 9 wide, so this width means that nothing has been shown yet.
    const Owned<Texture2D> screen = Texture2D::Create(9, 9);
    std::string heard;
    std::string message;
};

TEST_F(FilmTest, AFilmFromAnAddressIsShownOnTheTextureThatItIsGiven) {
    Load(GZipCompress(Film()));
    player->SetTargetTexture(screen.get());
    player->Prepare();
    EXPECT_FALSE(player->IsPrepared());
    StepUntilHeard();
    EXPECT_EQ(heard, "p");
    EXPECT_EQ(screen->Width(), 9) << "it waits for Play";
    EXPECT_EQ(player->Length(), 2);

    player->Play();
    std::vector<int> widths;
    for (int i = 0; i < 5; ++i) {
        StepSeconds(0.5);
        widths.push_back(screen->Width());
    }
    // The first step shows the film's start, so the steps stand at 0, 0.5, 1 and 1.5 seconds. The
    // fifth reaches the end at 2 seconds, and the last picture stays.
    EXPECT_THAT(widths, ElementsAre(1, 1, 3, 5, 5));
    EXPECT_EQ(heard, "pe");
    EXPECT_FALSE(player->IsPlaying());

    player->SetLoops(true);
    player->Play();
    StepSeconds(0.1);
    for (int i = 0; i < 9; ++i)
        StepSeconds(0.5);
    // The steps add up to 4.6 seconds, which pass the end of the two-second film twice: two more
    // "e", and no second "p".
    EXPECT_EQ(heard, "peee");
    EXPECT_TRUE(player->IsPlaying());
    player->Stop();
    EXPECT_FALSE(player->IsPrepared());
}

TEST_F(FilmTest, WithoutATextureItIsShownOnTheImageBesideIt) {
    auto *image = player->AddComponent<RawImage>();
    Load(Film());
    player->Play();
    StepUntilHeard();
    Step();
    ASSERT_TRUE(image->Texture());
    EXPECT_EQ(image->Texture()->Size(), Vector2Int(1, 4));
}

TEST_F(FilmTest, WhoHearsThatItIsPreparedMayBeginAnew) {
    Load(Film());
    player->SetTargetTexture(screen.get());
    bool isFirst = true;
    player->OnPrepared.Add([&] {
        // Without this guard each new preparation would stop and start the player again, without
        // end.
        if (!std::exchange(isFirst, false))
            return;
        player->Stop();
        player->Play();
    });
    player->Prepare();
    StepUntilHeard();
    heard.clear();
    StepUntilHeard();
    Step();
    EXPECT_TRUE(player->IsPlaying());
    EXPECT_EQ(screen->Width(), 1);
}

TEST_F(FilmTest, ItsSoundFollowsTheVolume) {
    const auto file = ContentLoader::Current().Root() / "tone.wav";
    WriteWave(file, AudioSamples(2 * audioRate, 1000));
    // The quote at the end closes the JSON string that more leaves open.
    Load(Film(R"(, "sound": ")" + ToBase64(ReadFile(file)) + '"'));
    const auto loudness = [] {
        AudioSamples heardSamples(2000);
        AudioMixer::Current().Mix(heardSamples);
        // Each sample of the tone is 1000, so one mixed sample gives the volume: 0.5 makes it 500.
        return heardSamples.back();
    };
    player->SetTargetTexture(screen.get());
    player->SetMuted(true);
    player->Play();
    StepUntilHeard();
    Step();
    EXPECT_EQ(loudness(), 0);
    player->SetMuted(false);
    player->SetVolume(0.5f);
    Step();
    EXPECT_NEAR(loudness(), 500, 5);
    player->Stop();
    EXPECT_EQ(loudness(), 0);
}

TEST_F(FilmTest, ItCanBeClosedWhileItIsRead) {
    std::string frames;
    for (int i = 0; i < 200'000; ++i)
        frames += R"("", )";
    const std::string film = R"({"frameRate": 2, "frames": [")" + Square(1) + "\", " + frames + R"(""]})";
    const auto secondsOf = [](const auto &work) {
        const auto start = std::chrono::steady_clock::now();
        work();
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    };
    // The time for reading the whole film here is the measure for Stop below, which must not wait
    // until the other thread has read to the end.
    const double reading = secondsOf([&] { Hostside::Film::Read(film); });
    Load(film);
    player->Prepare();
    Step();
    EXPECT_LT(secondsOf([&] { player->Stop(); }), reading / 2);
    player->Prepare();
    StepUntilHeard();
    EXPECT_EQ(heard, "p");
}

TEST_F(FilmTest, WhatIsNoFilmIsAFailure) {
    struct {
        std::string content;
        std::string problem;
    } const cases[] = {{"moo", "line"},
                       {"[]", "frames"},
                       {R"({"frameRate": 1e9, "frames": ["<svg/>"]})", "frame rate"},
                       {R"({"frameRate": 2})", "frames"},
                       {R"({"frameRate": 2, "frames": ["moo"]})", "picture"},
                       {"\x1F\x8B broken", ""}};
    for (const auto &[content, problem] : cases) {
        heard.clear();
        Load(content);
        player->Play();
        StepUntilHeard();
        // Exactly one "f": Play on a bad film neither prepares nor ends it.
        EXPECT_EQ(heard, "f") << content;
        EXPECT_THAT(message, HasSubstr(problem));
        EXPECT_FALSE(player->IsPlaying());
    }
    // Bad addresses too are reported by the event and not thrown from SetAddress or Prepare.
    for (const std::string address : {"ftp://example.com/a", "nothing", "file:///no/such/film"}) {
        heard.clear();
        player->SetAddress(address);
        player->Prepare();
        StepUntilHeard();
        EXPECT_EQ(heard, "f") << address;
    }
}

}
