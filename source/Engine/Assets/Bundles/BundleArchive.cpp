/*
 * Unpacks a ZIP archive into memory, as a map from path to content, and throws on the first entry
 * that breaks a rule.
 */
#include "Engine/Assets/Bundles/BundleArchive.h"

#include "GameServices/zip/ZipInputStream.h"

namespace Norvex {

AssetLoader::Archive UnpackBundle(ByteView zip) {
    gs::zip::ZipInputStream archive(std::make_shared<ViewStream>(zip));
    AssetLoader::Archive files;
    size_t total = 0;
    Bytes piece(64 << 10);
    for (const std::string &path : archive.EntryNames()) {
        // Directory entries have no content; the paths of the files imply them.
        if (path.ends_with('/'))
            continue;
        if (!AssetLoader::IsIdentifier(path) || !archive.GetEntry(path))
            throw FormatError("The bundle has a file with an unusable path");
        std::string &content = files[path];
        while (const size_t count = archive.Read(piece)) {
            // The total covers all files together and is checked before the piece is stored, so
            // the limit holds while unpacking.
            if ((total += count) > defaultInflatedLimit)
                throw FormatError("The bundle is too large");
            content += ByteView(piece.data(), count).Text();
        }
    }
    return files;
}

}
