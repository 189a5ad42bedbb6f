/*
 * Checks what the game asks of the device: a lasting identifier, links, the clipboard, GUIDs and
 * digests.
 */
#include "engine/device.h"

#include <regex>

#include <gtest/gtest.h>

#include "engine/storage/preferences.h"

namespace {

TEST(DeviceTest, KeepsItsIdentifier) {
    Preferences::Open({});
    auto identifier = Device::Identifier();
    Preferences::DeleteAll();
    // DeleteAll leaves the identifier alone; only preferences opened anew bring another one.
    EXPECT_EQ(Device::Identifier(), identifier);
    Preferences::Open({});
    EXPECT_NE(Device::Identifier(), identifier);
}

TEST(DeviceTest, OpensOnlySafeLinks) {
    for (auto* address : {"", "https://", "http://example.invalid", "file:///etc/passwd", "https://a b", "https://a\"b",
                          "https://a\nb", "https://\xc3\xa9", "javascript:alert(1)", "--help"})
        EXPECT_FALSE(Device::OpenLink(address)) << address;
}

TEST(DeviceTest, CopiesTexts) {
    Device::CopyToClipboard("né\n#12");
    EXPECT_EQ(Device::ClipboardText(), "né\n#12");
}

TEST(DeviceTest, MakesGuidsAndDigests) {
    // The fixed 4 and the [89ab] mark a random GUID, version 4.
    std::regex form("[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}");
    EXPECT_TRUE(std::regex_match(NewGuid(), form));
    EXPECT_NE(NewGuid(), NewGuid());
    // The first two bytes and the last one of the well-known digest of "abc".
    auto digest = Sha256("abc");
    EXPECT_EQ(digest[0], 0xba);
    EXPECT_EQ(digest[1], 0x78);
    EXPECT_EQ(digest[31], 0xad);
}

} // namespace
