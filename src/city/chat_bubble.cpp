#include "city/chat_bubble.h"

#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/motion/tween.h"
#include "engine/random.h"
#include "engine/text/texts.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer_system.h"

REFLECTION_TYPE(ChatBubble, Component, chatBubbleLabel, textSpeed, lettersToShow)
REFLECTION_TYPE(TalkingDerav, Component, chatBubbleTemplate, offsetSpawn, placeTextKey, count,
                minSeconsToSpawnAChatBubble, maxSeconsToSpawnAChatBubble, minSeconsDelayAChatBubble,
                maxSeconsDelayAChatBubble, earshot)

void ChatBubble::SpawnAnimationChatBubble(const std::vector<ChatBubbleData>& lines, float destroyTime) {
    auto& chosen = lines.at(size_t(Chance::Range(0, int(lines.size()))));
    auto line = Texts::Get("ChatBubbles", chosen.key + std::to_string(Chance::Range(1, chosen.count + 1)));
    auto size = TweenValue(GetTransform().LocalScale());
    Tween::Scale(this, size, 1).From(0).Ease(Ease::InOutElastic);
    Tween::MoveLocalY(this, GetTransform().LocalPosition().y, 0.5f).From(0).OnComplete(this, [this, line] {
        StartTask(Write(line));
    });
    Sequence(this).Wait(destroyTime).Append(Tween::Scale(this, 0, 0.2f).Ease(Ease::InOutBack)).Call(this, [this] {
        GetObject().Destroy();
    });
}

Task<> ChatBubble::Write(std::string line) {
    // Whole letters: what follows the first byte of one belongs to it.
    auto isInside = [&](size_t at) { return at < line.size() && (line[at] & 0xC0) == 0x80; };
    for (size_t end = 0; end < line.size();) {
        for (int letter = 0; letter < lettersToShow && end < line.size(); letter++) do
                end++;
            while (isInside(end));
        chatBubbleLabel->text = line.substr(0, end);
        co_await Seconds(textSpeed);
    }
}

// Nor does anybody like half a sentence at the edge of the screen.
bool TalkingDerav::IsHeard() const {
    constexpr float halfABubble = 230, tooNear = 15; // its words would hide what the camera looks at
    auto* camera = Camera::Main();
    if (!camera) return false;
    float distance = glm::length(GetTransform().ToLocal(camera->GetTransform().Position()));
    if (distance < tooNear || distance >= earshot) return false;
    float place = camera->ToScreen(GetTransform().ToWorld(offsetSpawn)).x;
    return place > halfABubble && place < Screen::Size().x - halfABubble;
}

Task<> TalkingDerav::Talk() {
    std::vector<ChatBubbleData> lines{{"chat_bubble_gossip_", 7}};
    if (count > 0) lines.push_back({placeTextKey, count});
    while (true) {
        co_await Seconds(Chance::Range(minSeconsToSpawnAChatBubble, maxSeconsToSpawnAChatBubble));
        co_await Until(&PointerSystem::IsEnabled); // nobody talks while a new building is admired
        if (IsHeard()) {
            auto* bubble = chatBubbleTemplate.Instantiate(&GetObject())->Get<ChatBubble>();
            bubble->GetTransform().SetLocalPosition(offsetSpawn);
            bubble->SpawnAnimationChatBubble(lines, minSeconsToSpawnAChatBubble + minSeconsDelayAChatBubble);
        }
        co_await Seconds(Chance::Range(minSeconsDelayAChatBubble, maxSeconsDelayAChatBubble));
    }
}
