sprite Sprite Assets/Currency/gold
