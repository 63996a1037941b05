/*
 * Puts the combined values of clips on a scene node and hands the node back afterwards. Rest takes
 * hold of a channel and saves its original value, Move collects this frame's values, and Write
 * fades towards them and applies the result. A channel is held from its first Rest until a
 * full-weight Write finds it no longer driven. Write visits held channels only, so a value passed
 * to Move shows only if Rest has been called for that channel. Pictures and active flags follow
 * the same scheme without fading.
 */
#include "platform/animation/part.h"

#include <bit>

#include "platform/graphics/group.h"

namespace engine {

namespace {

constexpr uint16_t Bit(Channel channel) { return static_cast<uint16_t>(1u << static_cast<unsigned>(channel)); }
constexpr size_t Index(Channel channel) { return static_cast<size_t>(channel); }

constexpr bool IsScale(Channel channel) { return channel == Channel::ScaleX || channel == Channel::ScaleY; }

template <class Function>
void ForEach(uint16_t channels, Function function) {
    // Clears the lowest set bit each round, so 0b1010 visits channels 1 and 3.
    for (unsigned remaining = channels; remaining != 0; remaining &= remaining - 1)
        function(static_cast<Channel>(std::countr_zero(remaining)));
}

}   // namespace

Node* Part::Find(Node& animator, const std::string& name) {
    if (name == ".") return &animator;
    // A direct child takes precedence over a deeper node of the same name.
    Node* found = animator.Child(name);
    return found ? found : animator.FindBelow(name);
}

// Held channels and their rest values survive a new binding. If nothing is found, all references
// become null and IsThere stops further writes.
void Part::Bind(Node& animator) {
    Node* found = Find(animator, name);
    node = found;
    parent = found ? found->Parent() : nullptr;
    drawn = found ? found->Get<Group>() : nullptr;
    if (found && !drawn) drawn = found->Get<Visual>();
    sprite = found ? found->Get<Sprite>() : nullptr;
    area = found ? found->Get<Area>() : nullptr;
}

float Part::Read(Channel channel) const {
    if (!node) return 0;
    switch (channel) {
        case Channel::X: return Place().x;
        case Channel::Y: return Place().y;
        case Channel::Turn: return node->Turn();
        case Channel::ScaleX: return node->Scale().x;
        case Channel::ScaleY: return node->Scale().y;
        default: break;
    }
    if (!drawn) return 0;
    switch (channel) {
        case Channel::Red: return drawn->color.red;
        case Channel::Green: return drawn->color.green;
        case Channel::Blue: return drawn->color.blue;
        case Channel::Alpha: return drawn->alpha;
        default: return drawn->flash;
    }
}

// Takes hold of the channel and returns the clip value that leaves it unchanged.
float Part::Rest(Channel channel) {
    size_t index = Index(channel);
    // Relies on the enum order: position, rotation and scale come before Red.
    bool isRelative = channel < Channel::Red;
    float neutral = IsScale(channel) ? 1 : 0;
    // Only the first call reads the node. Later the node shows animated values, which would be
    // mistaken for its rest state.
    if (!(held & Bit(channel))) {
        held |= Bit(channel);
        rest[index] = Read(channel);
        // The fade starts from the unanimated look. A node at x = 5 saves rest 5 and starts at
        // offset 0, while alpha 0.8 starts at 0.8 itself.
        shown[index] = from[index] = isRelative ? neutral : rest[index];
    }
    return isRelative ? neutral : rest[index];
}

void Part::Move(Channel channel, float value) {
    float& sum = now[Index(channel)];
    // The first value of a frame must overwrite, since Clear resets the masks but not the sums.
    // After that, X values 2 and 3 give 5, ScaleX values 1.5 and 2 give 3, and for colours the
    // last value wins.
    if (!(driven & Bit(channel)) || channel >= Channel::Red) sum = value;
    else if (IsScale(channel)) sum *= value;
    else sum += value;
    driven |= Bit(channel);
}

void Part::Write(float blend) {
    if (held == 0 && heldSwitches == 0) return;
    ForEach(held, [&](Channel channel) {
        size_t index = Index(channel);
        // A held channel that no clip drove this frame fades back to rest.
        float target = driven & Bit(channel) ? now[index] : Rest(channel);
        shown[index] = blend < 1 ? Mix(from[index], target, blend) : target;
    });
    if (IsThere()) Apply();
    // Release comes after Apply, so an undriven channel has its rest value written once more
    // before game code owns it again.
    if (blend >= 1) held &= driven;
    // Pictures can't be blended, so the saved one returns in the first frame without a Show. The
    // active flag waits for RestoreActive.
    if ((heldSwitches & Picture) && !(switched & Picture)) {
        if (sprite) sprite->SetPicture(restPicture);
        heldSwitches &= ~Picture;
    }
}

void Part::Apply() const {
    auto has = [&](Channel channel) { return (held & Bit(channel)) != 0; };
    // With rest 5, an offset of 2 gives 7. Starting from the saved rest value instead of the
    // current one keeps offsets from piling up each frame.
    auto sum = [&](Channel channel, float& value) {
        if (has(channel)) value = rest[Index(channel)] + shown[Index(channel)];
    };
    auto product = [&](Channel channel, float& value) {
        if (has(channel)) value = rest[Index(channel)] * shown[Index(channel)];
    };
    // For these channels shown already holds the final value, not an offset.
    auto replace = [&](Channel channel, float& value) {
        if (has(channel)) value = shown[Index(channel)];
    };
    // Skip unchanged values: every write invalidates the world transforms of the subtree.
    Vec2 position = Place(), scale = node->Scale();
    float rotation = node->Turn();
    sum(Channel::X, position.x);
    sum(Channel::Y, position.y);
    sum(Channel::Turn, rotation);
    product(Channel::ScaleX, scale.x);
    product(Channel::ScaleY, scale.y);
    if (position != Place()) area ? area->SetShift(position) : node->SetPlace(position);
    if (rotation != node->Turn()) node->SetTurn(rotation);
    if (scale != node->Scale()) node->SetScale(scale);
    if (!drawn) return;
    replace(Channel::Red, drawn->color.red);
    replace(Channel::Green, drawn->color.green);
    replace(Channel::Blue, drawn->color.blue);
    replace(Channel::Alpha, drawn->alpha);
    replace(Channel::Flash, drawn->flash);
}

void Part::Show(const std::string& picture) {
    switched |= Picture;
    if (!sprite) return;
    // Saved only on the first Show, before a clip's picture replaces the original.
    if (!(heldSwitches & Picture)) restPicture = sprite->PictureName();
    heldSwitches |= Picture;
    if (sprite->PictureName() != picture) sprite->SetPicture(picture);
}

void Part::SetActive(bool value) {
    switched |= Active;
    if (!IsThere()) return;
    // Later calls must not overwrite the saved flag with one set by a clip.
    if (!(heldSwitches & Active)) restActive = node->IsActive();
    heldSwitches |= Active;
    node->SetActive(value);
}

// Does nothing while a clip still sets the flag this frame. A node that has moved to another
// parent is let go without restoring it.
void Part::RestoreActive() {
    if (!(heldSwitches & Active) || switched & Active) return;
    heldSwitches &= ~Active;
    if (IsThere()) node->SetActive(restActive);
}

}   // namespace engine
