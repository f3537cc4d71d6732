#include "ui/underwater_ui.h"

namespace game {

void UnderwaterUI::ShowUnderwaterEffect(float)
{
    Unbuilt("UnderwaterUI::ShowUnderwaterEffect");
}

void UnderwaterUI::HideUnderwaterEffect()
{
    Unbuilt("UnderwaterUI::HideUnderwaterEffect");
}

bool UnderwaterUI::IsUnderwater() const
{
    Unbuilt("UnderwaterUI::IsUnderwater");
    return false;
}

}
