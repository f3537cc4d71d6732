/*
 * Opens the link under a click on a label, by default the label on the component's own object.
 */
#include "ui/open_hyper_links.h"

#include "engine/device.h"
#include "engine/ui.h"

namespace game {

void OpenHyperLinks::OnSetUp() {
    if (!text) text = Get<Label>();
}

void OpenHyperLinks::OnPointerClick(PointerEvent &event) {
    const std::string address = text->LinkAt(event.position);
    if (!address.empty()) Device::OpenLink(address); // encrypted ones only
}

}
