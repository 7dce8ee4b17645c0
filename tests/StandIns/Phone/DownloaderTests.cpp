/*
 * Runs a download package through the downloader against local routes, and compares the events, in
 * their order, with the files that end up in the folder.
 */
#include "Foundation/Files.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "GameServices/ClientFixture.h"
#include "GameServices/crm/v3/AssetManagers.h"
#include "GameServices/dlc/DLC.h"
#include "GameServices/dlc/DownloadFolder.h"

using gs::OptionalText;
using gs::dlc::DLC;
using gs::dlc::DLCEventArgs;
using gs::dlc::DownloadFolder;

using PhonesDownloader = GSClientTest;

TEST_F(PhonesDownloader, FetchesPackagesIntoAFolderOfItsOwn) {
    backend.Steer()->OnPath("GET", "/cdn-files/{name}", [](const StandIns::Request &request) {
        return StandIns::Answer::OfBytes("content of " + request.arguments.at("name"), "text/plain");
    });
    ASSERT_TRUE(Start());
    std::vector<std::string> heard;
    auto &dlc = Service<DLC>();
    // The name is captured by value, as the parameter is gone by the time an event arrives. The
    // list is captured by reference and has to outlive the downloads.
    const auto listen = [&](const char *name, DLC::Event &event) {
        event.Add([&heard, name](const DLCEventArgs &args) {
            heard.push_back(Format("{0} {1} {2} {3}", name, args.RelativePath.value_or("none"), args.ErrorCode,
                                   args.ErrorMessage.value_or("none")));
        });
    };
    listen("manifest", dlc.ManifestReady);
    listen("no manifest", dlc.ManifestError);
    listen("file", dlc.FileReady);
    listen("no file", dlc.FileError);
    listen("finished", dlc.DLCFinished);
    const std::string root = backend.Address() + "/cdn-files/";
    // The first file has an address and a name of its own, and the second uses its address as its
    // name. The third would leave the folder, and the fourth doesn't exist on the server.
    const List files{Dictionary{{"urlname", root + "a%20b.svg"}, {"name", "img/a b.svg"}},
                     Dictionary{{"name", root + "my%20c.svg"}},
                     Dictionary{{"urlname", root + "d"}, {"name", "../../d"}},
                     Dictionary{{"urlname", backend.Address() + "/missing"}, {"name", "missing"}}};
    dlc.Start("crm", {{"dlc", Dictionary{{"contentUrl", ""}, {"files", files}}}}, 1, true);
    Wait(2);
    // The name "../../d" is refused before any file arrives, so its error comes first. Failed
    // files don't keep the package from finishing.
    EXPECT_THAT(heard, testing::ElementsAre("manifest crm.json 0 none", "no file ../../d -4 That is no name for a file",
                                            "file img/a b.svg 0 none", "file " + root + "my%20c.svg 0 none",
                                            "no file missing -13 HTTP/1.1 404 Not Found", "finished none 0 none"));

    const OptionalText place = dlc.ResolvePath("img/a b.svg", true);
    ASSERT_TRUE(place);
    EXPECT_EQ(ReadFile(*place), "content of a b.svg");
    // A file without a name of its own is found by its full address.
    const OptionalText address = gs::crm::v3::DLCAssetManager(dlc).resolvePath(root + "my%20c.svg");
    EXPECT_EQ(ByteView(DownloadFolder::Read(address.value())).Text(), "content of my c.svg");
    EXPECT_FALSE(dlc.ResolvePath("missing"));
    EXPECT_THAT(dlc.GetDirectoryListing("img").value(), testing::ElementsAre("a b.svg"));
}
