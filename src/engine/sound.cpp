/*
 * Keeps a list of the sources that have something playing, moves each playback on by game time,
 * and passes the loudest to a fixed set of OpenAL channels. Playing a clip only notes a playback
 * in the source's voice; the device hears of it at the next update, which feels for walls,
 * advances the clocks, then mixes. A playback can lose its channel when it is faint or the device
 * closes, and gets one again later at the second its clock has reached. Sources stand in the
 * shared list as plain pointers, so they leave it when they are disabled or destroyed. Under a
 * hand-driven clock the samples of each frame are rendered into a buffer instead of being sent to
 * a sound card.
 */
#include "engine/sound.h"

#include "engine/app.h"
#include "engine/graphics.h"
#include "engine/jobs.h"
#include "engine/log.h"
#include "engine/random.h"
#include "engine/time.h"

#include <AL/al.h>
#include <AL/alc.h>
#define AL_ALEXT_PROTOTYPES
#include <AL/alext.h>
#include <AL/efx.h>

#include <fcntl.h>
#include <unistd.h>

namespace engine {

/// One clip on its way. Its time is the game's, so it ends as it should with or without a device.
struct Playback {
    std::shared_ptr<const SoundClip> clip;
    float seconds = 0; // of the clip
    float scale = 1;
    // The pitch in use now, which glides towards the source's pitch times the second value.
    float pitch = 1, ownPitch = 1; // the second: beside the source's
    // Stays set while the clip is not ready, because Advance turns back before clearing it.
    bool fresh = true;             // began in this frame
    // Set by SetPlayedSeconds and cleared by Give, which then moves the channel to the new second.
    bool jumped = false;
    // Index into the world's channels, or -1 while nothing is sounding on the device. Whoever
    // drops a playback must first give back its channel, or that stays taken.
    int channel = -1;
};

struct SoundSource::Voice {
    Playback main;
    std::vector<Playback> once;
    // The second is the game time from which the next look for walls is due.
    float walled = 0, looksAt = 0; // 1: behind a wall; seconds
    bool Sounds() const { return main.clip || !once.empty(); }
    bool Begins() const {
        return main.fresh || std::ranges::any_of(once, [](const Playback &playback) { return playback.fresh; });
    }
};

/// Mixes what is playing. Of many sources the loudest few are heard.
class SoundWorld {
public:
    static SoundWorld &Get() {
        static SoundWorld *world = new SoundWorld; // clips in statics may outlive any other order
        return *world;
    }

    void Open(const AppOptions &options);
    void Close();
    void Update(float seconds);
    void Begin(SoundSource &source);
    void Cut(Playback &playback); // at once
    void Forget(SoundSource &source);

    std::vector<Listener *> listeners;
    LayerMask walls = 0;
    float volume = 1;
    int opened = 0; // counts devices, so that clips know where they are loaded; 0 while there is none
    std::vector<float> heard;

private:
    struct Channel {
        ALuint source = 0;
        std::shared_ptr<const SoundClip> clip; // held as long as it may still sound
        // A playback owns the channel. Once this is false the channel may still be sounding to its
        // end, which is why the clip is held separately.
        bool taken = false;
    };
    // Lives for one Mix only: the playback pointer leads into a voice, whose list of single clips
    // may move when another is added.
    struct Audible {
        Playback *playback;
        const SoundSource *source;
        float gain;
        Vec3 place;   // as the ears have it: right, up, ahead
        float bright; // what the air leaves of the high tones
    };
    const Component *Ears() const;
    void FeelWalls();
    void Advance(float seconds);
    void Mix();
    void Give(Audible &audible);
    void MakeEffects();
    void AnswerAs(bool outdoors);

    static constexpr std::size_t MostHeard = 40;
    // Without duplicates and not owning. Begin adds a source; Forget takes it out, and so does
    // Advance when nothing of it is left.
    std::vector<SoundSource *> sounding;
    std::vector<Channel> channels;
    ALCdevice *device = nullptr;
    ALCcontext *context = nullptr;
    ALuint air = 0, answer = 0, answerSlot = 0; // a filter, and what houses or walls throw back
    bool answersOutdoors = true;
    bool byHand = false;
    float due = 0; // samples that game time has not yet filled
    int devices = 0;
};

struct SoundClip::Uploaded {
    ALuint buffer = 0;
    int device = 0;
    // Device numbers are not used twice, so a clip that outlives its device leaves the buffer name
    // alone. In a newer device the same name could belong to another clip.
    ~Uploaded() {
        if (device == SoundWorld::Get().opened) alDeleteBuffers(1, &buffer);
    }
};

// Ready from the start, so Samples returns at once and does not come to the empty compute.
SoundClip::SoundClip(Recording samples, int channels) : channels(channels), ready(true), samples(std::move(samples)) {}
SoundClip::SoundClip(std::function<Recording()> compute, int channels)
    : channels(channels), compute(std::move(compute)) {}

std::shared_ptr<const SoundClip> SoundClip::Beside(std::function<Recording()> compute, int channels) {
    const auto clip = std::make_shared<const SoundClip>(std::move(compute), channels);
    // The job holds the clip by its own pointer, so it stays alive until computed even if
    // everybody else has let go of it.
    if (App::Options().soundsAhead) Jobs::Run([clip] { clip->Samples(); });
    return clip;
}

const SoundClip::Recording &SoundClip::Samples() const {
    if (ready) return samples;
    // The first caller computes and others wait here. Ready is set last, so a thread that sees it
    // set also sees the finished samples. Dropping compute frees whatever it had captured.
    std::call_once(asked, [this] {
        samples = compute();
        compute = nullptr;
        ready = true;
    });
    return samples;
}

void SoundWorld::Open(const AppOptions &options) {
    Close();
    if (!options.sound) return;
    byHand = options.handDriven;
    if (byHand) {
        device = alcLoopbackOpenDeviceSOFT(nullptr);
    } else {
        // Without a sound card the drivers complain at length
        const int shown = dup(STDERR_FILENO), nowhere = open("/dev/null", O_WRONLY | O_CLOEXEC);
        // Redirected only if both descriptors were had, since otherwise the old output could not
        // be put back. This holds for the whole process: what other threads write to it meanwhile
        // is lost too.
        if (shown >= 0 && nowhere >= 0) dup2(nowhere, STDERR_FILENO);
        device = alcOpenDevice(nullptr);
        if (shown >= 0 && nowhere >= 0) dup2(shown, STDERR_FILENO);
        if (shown >= 0) close(shown);
        if (nowhere >= 0) close(nowhere);
    }
    // What is too loud together is turned down for a moment instead of being cut off
    std::vector<ALCint> wishes{ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE};
    // A loopback device renders in the form asked for here. Update relies on it: two floats for
    // each frame, at the clips' own rate.
    if (byHand)
        wishes.insert(wishes.end(), {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT,
                                        ALC_FREQUENCY, SoundClip::Rate});
    // The list is made of pairs of name and value, and a zero ends it.
    wishes.push_back(0);
    context = device ? alcCreateContext(device, wishes.data()) : nullptr;
    // Also reached when no device was opened, as the context is then null. Close puts away
    // whatever was made so far.
    if (!context || !alcMakeContextCurrent(context)) {
        Log::Info("There is no sound device; the game is silent.");
        Close();
        return;
    }
    opened = ++devices;
    alDistanceModel(AL_NONE); // distances are reckoned here
    // Eight more than are heard at once, so that a channel still fading after Cut or running out
    // its last moment need not be taken over straight away.
    channels.resize(MostHeard + 8);
    for (Channel &channel : channels) {
        alGenSources(1, &channel.source);
        // Positions count from the listener, which stays at the origin; Mix has already turned
        // them into the ears' directions.
        alSourcei(channel.source, AL_SOURCE_RELATIVE, AL_TRUE);
    }
    MakeEffects();
}

void SoundWorld::MakeEffects() {
    // A zero slot stands for no effects at all; Mix, Give and Close ask for it before they touch
    // the filter or the reverb.
    air = answer = answerSlot = 0;
    if (!alcIsExtensionPresent(device, ALC_EXT_EFX_NAME)) return;
    alGenFilters(1, &air);
    alFilteri(air, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
    alGenEffects(1, &answer);
    alEffecti(answer, AL_EFFECT_TYPE, AL_EFFECT_REVERB);
    alGenAuxiliaryEffectSlots(1, &answerSlot);
    AnswerAs(true);
}

/// A street answers late and softly, a room at once.
void SoundWorld::AnswerAs(bool outdoors) {
    answersOutdoors = outdoors;
    alEffectf(answer, AL_REVERB_GAIN, outdoors ? 0.10f : 0.16f);
    alEffectf(answer, AL_REVERB_GAINHF, outdoors ? 0.5f : 0.7f);
    alEffectf(answer, AL_REVERB_DECAY_TIME, outdoors ? 1.3f : 0.5f);
    alEffectf(answer, AL_REVERB_REFLECTIONS_DELAY, outdoors ? 0.045f : 0.007f);
    alEffectf(answer, AL_REVERB_LATE_REVERB_DELAY, outdoors ? 0.08f : 0.011f);
    // The slot works with a copy of the effect, so new values are heard only after it is attached
    // again.
    alAuxiliaryEffectSloti(answerSlot, AL_EFFECTSLOT_EFFECT, static_cast<ALint>(answer));
}

void SoundWorld::Close() {
    for (SoundSource *source : sounding) {
        // Only the channel is lost. The playback stays in its voice and its clock goes on, so a
        // device opened later takes it up in the middle.
        source->voice->main.channel = -1;
        for (Playback &playback : source->voice->once)
            playback.channel = -1;
    }
    for (Channel &channel : channels)
        alDeleteSources(1, &channel.source);
    // Must come after the sources are deleted and before opened is cleared: a clip held by nothing
    // but a channel ends here and deletes its buffer, which needs the context and must not be
    // attached any more.
    channels.clear();
    if (answerSlot) {
        alDeleteAuxiliaryEffectSlots(1, &answerSlot);
        alDeleteEffects(1, &answer);
        alDeleteFilters(1, &air);
        answerSlot = 0;
    }
    opened = 0;
    if (context) {
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(context);
    }
    if (device) alcCloseDevice(device);
    context = nullptr;
    device = nullptr;
    heard.clear();
    due = 0;
}

void SoundWorld::Begin(SoundSource &source) {
    // A source listed twice would be advanced twice a frame, and its clips would end in half their
    // time.
    if (std::find(sounding.begin(), sounding.end(), &source) == sounding.end()) sounding.push_back(&source);
}

void SoundWorld::Cut(Playback &playback) {
    if (playback.channel < 0) return;
    Channel &channel = channels[playback.channel];
    // Otherwise a loop would run on in silence and its channel would not come to rest. Now it
    // plays to the end of the clip and Give then finds it idle.
    alSourcei(channel.source, AL_LOOPING, AL_FALSE);
    alSourcef(channel.source, AL_GAIN, 0); // silent within a few milliseconds; stopped at once it would click
    channel.taken = false;
    playback.channel = -1;
}

// Ends everything the source plays and takes its pointer out of the list. Stopping, disabling and
// destroying all come here, so it must do no harm when nothing is playing.
void SoundWorld::Forget(SoundSource &source) {
    if (!source.voice) return;
    Cut(source.voice->main);
    source.voice->main.clip = nullptr;
    for (Playback &playback : source.voice->once)
        Cut(playback);
    source.voice->once.clear();
    std::erase(sounding, &source);
}

/// A pitch that leaps from frame to frame is heard as steps, so what sounds already glides to its new one.
static float Glide(float pitch, float wanted, float seconds) {
    constexpr float Octaves = 3; // a second
    // The limit is a factor, so rising and falling are equally quick. At 60 frames a second it is
    // 2^(3/60), about 1.035; from pitch 1 to 2 takes 20 frames, a third of a second.
    const float most = std::exp2(Octaves * seconds);
    return std::clamp(wanted, pitch / most, pitch * most);
}

// Runs with or without a device, because the game may wait for a clip to end. Under a hand-driven
// clock it waits for samples still being computed, so that the outcome does not hang on how fast
// they are ready.
void SoundWorld::Advance(float seconds) {
    for (SoundSource *source : sounding) {
        const auto passes = [&](Playback &playback, bool loops) {                   // false when it has ended
            if (!playback.clip->Ready() && !App::Options().handDriven) return true; // begins a moment late
            // The lower bound matters: at pitch 0 a clip would not end, and Glide, which
            // multiplies, could not leave 0 again.
            const float pitch = std::clamp(source->pitch * playback.ownPitch, 0.01f, 4.0f);
            // The first frame moves nothing, so the clip is heard from its very start, or from
            // where SetPlayedSeconds put it, and takes its pitch without gliding.
            if (playback.fresh) {
                playback.fresh = false;
                playback.pitch = pitch;
            } else {
                // Reckoned with the pitch from before the glide, since that is what the device has
                // been playing during these seconds. At pitch 2, half a second uses up one second
                // of the clip.
                playback.seconds += seconds * playback.pitch;
                playback.pitch = Glide(playback.pitch, pitch, seconds);
            }
            const float length = playback.clip->Length();
            if (playback.seconds < length) return true;
            // The remainder is kept: 2.3 seconds into a clip of 2 becomes 0.3. The channel loops
            // by itself and needs no jump. An empty clip ends even when looping, as there is
            // nothing to divide by.
            if (loops && length > 0) {
                playback.seconds = std::fmod(playback.seconds, length);
                return true;
            }
            // The device may be a moment behind: it finishes by itself
            if (playback.channel >= 0) channels[playback.channel].taken = false;
            playback.channel = -1;
            return false;
        };
        SoundSource::Voice &voice = *source->voice;
        if (voice.main.clip && !passes(voice.main, source->loop)) voice.main.clip = nullptr;
        std::erase_if(voice.once, [&](Playback &playback) { return !passes(playback, false); });
    }
    std::erase_if(sounding, [](const SoundSource *source) { return !source->voice->Sounds(); });
}

const Component *SoundWorld::Ears() const {
    // The result may be null, and both callers then do without a place for the ears.
    return listeners.empty() ? static_cast<Component *>(Camera::Main()) : listeners.back();
}

/// In a room the street is heard through its walls. Outdoors sounds find their way round corners.
void SoundWorld::FeelWalls() {
    constexpr float Often = 0.25f, Near = 3; // seconds, metres
    const Component *hears = Ears();
    const bool inside = hears && walls && Environment::Get().outdoors < 0.5f;
    for (SoundSource *source : sounding) {
        SoundSource::Voice &voice = *source->voice;
        const bool begins = voice.Begins();
        // Rays are cast at most every quarter of a second for a source, unless something in it is
        // fresh.
        if (!begins && Time::Now() < voice.looksAt) continue;
        voice.looksAt = Time::Now() + Often;
        const Vec3 from = inside ? hears->Position() : Zero, place = source->Position();
        // The ray ends at 95% of the way, one metre short at 20 metres, so that what the source is
        // fixed to does not count as a wall. Flat and very near sources are not muffled.
        const bool behind = inside && source->placed > 0.5f && Distance(from, place) > Near &&
                            Physics::Line(from, Lerp(from, place, 0.95f), walls);
        // What begins takes its state at once. What already sounds goes by halves, 0, 0.5, 1, so a
        // door passed in between is not heard as a leap.
        voice.walled = begins ? behind : MoveTowards(voice.walled, behind, 0.5f);
    }
}

void SoundWorld::Mix() {
    constexpr float ThroughWalls = 0.4f, BrightThroughWalls = 0.08f, BrightBehind = 0.6f; // shares that are left
    Vec3 ears = Zero;
    Quat facing = NoRotation;
    const Component *hears = Ears();
    if (hears) {
        ears = hears->Position();
        // Turns directions in the world into the ears' own.
        facing = Inverse(hears->Rotation());
    }

    static std::vector<Audible> audible;
    audible.clear();
    for (SoundSource *source : sounding) {
        const Vec3 way = facing * (source->Position() - ears);
        // These bounds keep the divisions below away from zero and the clamp's limits in order,
        // whatever the source was given.
        const float distance = Length(way), nearest = std::max(source->nearest, 0.01f),
                    farthest = std::max(source->farthest, nearest);
        // With 1 and 50 metres, a source 10 metres away keeps 0.1, or 1 - 9/49, about 0.82, when
        // linear. At 80 metres the first stays at 0.02 and the second is 0.
        const float fades = source->linear
                                ? 1 - std::clamp((distance - nearest) / std::max(farthest - nearest, 0.01f), 0.0f, 1.0f)
                                : nearest / std::clamp(distance, nearest, farthest);
        const float placed = std::clamp(source->placed, 0.0f, 1.0f);
        const float walled = source->voice->walled;
        // Placed weighs the distance: if 0.1 is left by distance, a half placed source keeps 0.55
        // and a flat one all of it.
        const float volume = source->mute ? 0 : std::clamp(source->volume, 0.0f, 1.0f),
                    gain = volume * glm::mix(1.0f, fades, placed) * glm::mix(1.0f, ThroughWalls, walled);
        // Half placed lies half-way to the front; very near sounds come from all around
        const Vec3 place = distance > 0.01f
                               ? way / distance * placed * std::min(distance, 1.0f) + Vec3(0, 0, 1 - placed)
                               : Vec3(0, 0, 1);
        // Up to 8 metres the air takes nothing, and then half for every 45 metres: at 53 metres
        // half of the high tones are left. Straight behind the head a placed sound keeps 0.6 of
        // that.
        const float bright = source->bright * std::exp2(-placed * std::max(distance - 8, 0.0f) / 45) * // metres
                             glm::mix(1.0f, BrightThroughWalls, walled) *
                             glm::mix(1.0f, BrightBehind, std::clamp(-place.z, 0.0f, 1.0f)); // the ears' shells
        // What is too faint, muted or not ready gives its channel back but stays in its voice, so
        // it can come in again at the right second.
        const auto add = [&](Playback &playback) {
            constexpr float Faintest = 0.002f;
            const float loud = gain * playback.scale;
            if (loud > Faintest && playback.clip->Ready())
                audible.push_back({&playback, source, loud, place, bright});
            else
                Cut(playback);
        };
        if (source->voice->main.clip) add(source->voice->main);
        for (Playback &playback : source->voice->once)
            add(playback);
    }
    if (audible.size() > MostHeard) {
        // Only parts the loudest 40 from the others, in no order among themselves, which is less
        // work than sorting.
        std::nth_element(audible.begin(), audible.begin() + MostHeard, audible.end(),
            [](const Audible &a, const Audible &b) { return a.gain > b.gain; });
        // Cut before anything is given out, so the channels of those that drop out are there for
        // those that come in.
        for (std::size_t i = MostHeard; i < audible.size(); ++i)
            Cut(*audible[i].playback);
        audible.resize(MostHeard);
    }
    // Set only when the surroundings change from one kind to the other, not in every frame.
    if (const bool outdoors = Environment::Get().outdoors > 0.5f; answerSlot && outdoors != answersOutdoors)
        AnswerAs(outdoors);
    for (Audible &one : audible)
        Give(one);
    alListenerf(AL_GAIN, volume);
}

void SoundWorld::Give(Audible &audible) {
    Playback &playback = *audible.playback;
    // Told by address: only the voice's main playback can loop. Advance decides the same way, so
    // the device and the clock agree.
    const bool loops = &playback == &audible.source->voice->main && audible.source->loop;
    const bool starts = playback.channel < 0;
    if (starts) {
        const auto isFree = [](const Channel &channel) {
            if (channel.taken) return false;
            ALint state = 0;
            alGetSourcei(channel.source, AL_SOURCE_STATE, &state);
            return state != AL_PLAYING;
        };
        auto found = std::find_if(channels.begin(), channels.end(), isFree);
        // None is idle, so one that is still fading or running out is broken off. Mix leaves at
        // most 40 taken of 48, so one without an owner is left.
        if (found == channels.end())
            found =
                std::find_if(channels.begin(), channels.end(), [](const Channel &channel) { return !channel.taken; });
        if (found == channels.end()) return;
        const SoundClip &clip = *playback.clip;
        // Loaded once for each device and shared by all playbacks of the clip. A record from an
        // earlier device is replaced, and its destructor leaves the old buffer name alone.
        if (!clip.uploaded || clip.uploaded->device != opened) {
            clip.uploaded = std::make_shared<SoundClip::Uploaded>();
            clip.uploaded->device = opened;
            alGenBuffers(1, &clip.uploaded->buffer);
            alBufferData(clip.uploaded->buffer, clip.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16,
                clip.Samples().data(), static_cast<ALsizei>(clip.Samples().size() * sizeof(std::int16_t)),
                SoundClip::Rate);
        }
        // The library refuses another buffer on a source that is still playing.
        alSourceStop(found->source);
        alSourcei(found->source, AL_BUFFER, static_cast<ALint>(clip.uploaded->buffer));
        alSourcei(found->source, AL_DIRECT_CHANNELS_SOFT, clip.channels == 2);
        // Only after the new buffer is attached: this may let go of the last hold on the old clip,
        // whose buffer can be deleted only when no source uses it.
        found->clip = playback.clip;
        found->taken = true;
        playback.channel = static_cast<int>(found - channels.begin());
    }
    const ALuint source = channels[playback.channel].source;
    alSourcef(source, AL_SOURCE_RADIUS, 1); // what is beside the player reaches his other ear too
    // What begins in the middle of its clip swells from nothing within a frame, or it would click
    const bool swells = (starts || playback.jumped) && playback.seconds > 0;
    // The next Mix finds neither a start nor a jump and sets the true gain, to which the library
    // then fades.
    alSourcef(source, AL_GAIN, swells ? 0 : audible.gain);
    alSourcef(source, AL_PITCH, playback.pitch);
    alSourcei(source, AL_LOOPING, loops);
    if (answerSlot) {
        // One filter serves all channels, because its values are copied when it is attached to a
        // source.
        alFilterf(air, AL_LOWPASS_GAINHF, audible.bright);
        alSourcei(source, AL_DIRECT_FILTER, static_cast<ALint>(air));
        // Flat sounds such as music get no reverb.
        const bool answers = audible.source->placed > 0.5f;
        alSource3i(source, AL_AUXILIARY_SEND_FILTER, answers ? static_cast<ALint>(answerSlot) : AL_EFFECTSLOT_NULL, 0,
            AL_FILTER_NULL);
    }
    alSource3f(source, AL_POSITION, audible.place.x, audible.place.y, -audible.place.z); // the library has z backwards
    // Only at a start or a jump. Between them the device keeps its own time, and setting the place
    // in every frame would make it stutter.
    if (starts || playback.jumped) alSourcef(source, AL_SEC_OFFSET, playback.seconds);
    playback.jumped = false;
    if (starts) alSourcePlay(source);
}

void SoundWorld::Update(float seconds) {
    // Before Advance, which clears the fresh marks that FeelWalls goes by.
    if (opened) FeelWalls();
    Advance(seconds);
    if (!opened) return;
    Mix();
    if (!byHand) return;
    // The fraction is carried over so that no time is lost: 0.016 seconds are 705.6 frames, so 705
    // are rendered and 0.6 waits; the next time 706.2 are due and 706 are rendered.
    due += seconds * SoundClip::Rate;
    const int frames = static_cast<int>(due);
    due -= static_cast<float>(frames);
    heard.resize(static_cast<std::size_t>(frames) * 2);
    if (frames > 0) alcRenderSamplesSOFT(device, heard.data(), frames);
}

namespace phase {
void OpenSound(const AppOptions &options) { SoundWorld::Get().Open(options); }
void CloseSound() { SoundWorld::Get().Close(); }
void UpdateSound(float seconds) { SoundWorld::Get().Update(seconds); }
}

// Sources

SoundSource::SoundSource() : voice(std::make_unique<Voice>()) {}
SoundSource::~SoundSource() { SoundWorld::Get().Forget(*this); }

void SoundSource::OnEnabled() {
    if (playOnStart) Play();
}
void SoundSource::OnDisabled() { SoundWorld::Get().Forget(*this); }

void SoundSource::Play() {
    // Before the reset, which forgets the channel's number. Without a clip, or switched off, the
    // source still ends what its main playback was doing.
    SoundWorld::Get().Cut(voice->main);
    voice->main = {};
    if (!clip || !IsActiveAndEnabled()) return;
    voice->main.clip = clip;
    SoundWorld::Get().Begin(*this);
}

void SoundSource::Stop() { SoundWorld::Get().Forget(*this); }
bool SoundSource::IsPlaying() const { return voice->Sounds(); }

void SoundSource::PlayOnce(std::shared_ptr<const SoundClip> once, float scale) {
    if (!once || !IsActiveAndEnabled()) return;
    Playback playback;
    // Each call adds a playback of its own, so the same clip can sound several times over itself.
    playback.clip = std::move(once);
    playback.scale = std::max(scale, 0.0f);
    voice->once.push_back(std::move(playback));
    SoundWorld::Get().Begin(*this);
}

void SoundSource::PlayOneOf(const std::vector<std::shared_ptr<const SoundClip>> &takes, float scale) {
    if (takes.empty() || !IsActiveAndEnabled()) return;
    static Random random(3); // its own, so that nothing else depends on what is heard
    // Equals the count when the last take is not in this list, and then all of them may be chosen.
    const int last = static_cast<int>(std::find_if(takes.begin(), takes.end(), [&](const auto &take) {
        return take.get() == lastTake;
    }) - takes.begin());
    const int count = static_cast<int>(takes.size()), others = last < count && count > 1 ? count - 1 : count;
    int chosen = random.Below(others);
    // Steps over the last take. With four takes and the last at 2, the draw is among three: 0 and
    // 1 stay, and 2 becomes 3. A single take is simply repeated.
    if (others < count && chosen >= last) ++chosen;
    lastTake = takes[static_cast<std::size_t>(chosen)].get();
    if (!lastTake) return;
    PlayOnce(takes[static_cast<std::size_t>(chosen)], scale);
    // The playback just added is at the back: PlayOnce turns away only a null clip or an inactive
    // source, and both have been ruled out above.
    voice->once.back().ownPitch = random.Real(0.97f, 1.03f);
}

void SoundSource::SetPlayedSeconds(float seconds) {
    voice->main.seconds = std::max(seconds, 0.0f);
    // To be called after Play, which starts again from an empty playback and would forget the
    // place.
    voice->main.jumped = true;
}

void Listener::OnEnabled() { SoundWorld::Get().listeners.push_back(this); }
// Hearing falls back to the listener enabled before this one, or to the camera when none is left.
void Listener::OnDisabled() { std::erase(SoundWorld::Get().listeners, this); }

void Sound::SetWalls(LayerMask layers) { SoundWorld::Get().walls = layers; }
void Sound::SetVolume(float volume) { SoundWorld::Get().volume = std::clamp(volume, 0.0f, 1.0f); }
const std::vector<float> &Sound::Heard() { return SoundWorld::Get().heard; }

}
