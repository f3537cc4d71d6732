#pragma once

/// From now on every frame is drawn, and those that a player would feel are told of: they keep the game's thread for
/// too long, or send too much to the graphics card.
void WatchFrames();
void ReportFrames();
